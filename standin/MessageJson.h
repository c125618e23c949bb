#pragma once

#include <google/protobuf/message.h>
#include <google/protobuf/repeated_field.h>

#include <nlohmann/json.hpp>
#include <vector>

// Messages among the FIELDS that the server keeps of a lord: JSON with the names of their fields.
// While one of these lives, messages are written as their bytes: a tenth of the time and the room, for what is large
// and changes all the time. They are read either way.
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
