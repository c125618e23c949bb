#pragma once

#include <google/protobuf/message.h>
#include <google/protobuf/repeated_field.h>

#include <nlohmann/json.hpp>
#include <vector>

// Allows protobuf messages among the FIELDS that the server saves. They are written as JSON with the names of their
// fields.
//
// While a PackedMessages object exists, messages are written as bytes instead. This is for large data. Reading accepts
// both forms.
class PackedMessages {
public:
    PackedMessages() { ++s_count; }
    ~PackedMessages() { --s_count; }
    PackedMessages(const PackedMessages&) = delete;
    PackedMessages& operator=(const PackedMessages&) = delete;
    static bool areWanted() { return s_count > 0; }

private:
    static int s_count;
};

namespace google::protobuf {
void to_json(nlohmann::json& json, const Message& message);
void from_json(const nlohmann::json& json, Message& message);
template <class Value>
void from_json(const nlohmann::json& json, RepeatedField<Value>& list) {
    const auto values = json.get<std::vector<Value>>();
    list.Assign(values.begin(), values.end());
}
template <class Record>
void from_json(const nlohmann::json& json, RepeatedPtrField<Record>& list) {
    list.Clear();
    for (const nlohmann::json& record : json) from_json(record, *list.Add());
}
}  // namespace google::protobuf
