#pragma once

#include <memory>
#include <string_view>

namespace google::protobuf {
class Message;
}

// Finds the message class for the number of a message.
namespace Protocal {
// Returns the module that contains the message with this number, for example "Hero_pb", or "" if there is none.
std::string_view getModuleName(int command);
// These functions create an empty message with this number. They return null if there is none.
std::unique_ptr<google::protobuf::Message> newServerMessage(int command);
std::unique_ptr<google::protobuf::Message> newClientMessage(int command);
}  // namespace Protocal
