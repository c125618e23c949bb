#pragma once

#include <cstdint>
#include <string>

namespace google::protobuf {
class Message;
}

// Functions that find the fields of a message by name. Numbers can have any type, because the same field is an int32 in
// one message and an int64 in another. Fields that a message doesn't have are ignored.
namespace MessageFields {

using google::protobuf::Message;

// Returns 0 if the message has no such field, or if the field isn't a whole number.
int64_t getNumber(const Message& message, const std::string& name);
void setNumber(Message& message, const std::string& name, int64_t value);
// Copies the fields that exist in both messages and are set only in the first one.
void copyMissing(const Message& from, Message& to);

}  // namespace MessageFields
