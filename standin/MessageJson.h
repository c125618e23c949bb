#pragma once

#include <google/protobuf/message.h>

#include <nlohmann/json_fwd.hpp>

// Messages among the FIELDS that the server keeps of a lord: JSON with the names of their fields.
namespace google::protobuf {
void to_json(nlohmann::json& json, const Message& message);
void from_json(const nlohmann::json& json, Message& message);
}  // namespace google::protobuf
