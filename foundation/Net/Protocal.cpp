#include "Net/Protocal.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <string>

namespace {
std::unique_ptr<google::protobuf::Message> newMessage(const char* prefix, int command) {
    using namespace google::protobuf;
    const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName(prefix + std::to_string(command));
    if (!type) return nullptr;
    return std::unique_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(type)->New());
}
}  // namespace

std::unique_ptr<google::protobuf::Message> Protocal::newServerMessage(int command) {
    return newMessage("msg.msgs", command);
}
std::unique_ptr<google::protobuf::Message> Protocal::newClientMessage(int command) {
    return newMessage("msg.msgc", command);
}
