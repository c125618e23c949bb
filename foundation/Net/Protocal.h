#pragma once

#include <memory>
#include <string_view>

namespace google::protobuf {
class Message;
}

// Which message belongs to a command number.
namespace Protocal {
// The module that declares the messages of a number, "" for none.
std::string_view getModuleName(int command);
// A new empty message of the number; null when there is none.
std::unique_ptr<google::protobuf::Message> newServerMessage(int command);
std::unique_ptr<google::protobuf::Message> newClientMessage(int command);
}  // namespace Protocal
