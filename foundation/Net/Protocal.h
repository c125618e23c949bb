#pragma once

#include <memory>

namespace google::protobuf {
class Message;
}

// These functions create an empty message with this number. They return null if there is none.
namespace Protocal {
std::unique_ptr<google::protobuf::Message> newServerMessage(int command);
std::unique_ptr<google::protobuf::Message> newClientMessage(int command);
}  // namespace Protocal
