#include "MessageJson.h"

#include <google/protobuf/util/json_util.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

void google::protobuf::to_json(nlohmann::json& json, const Message& message) {
    util::JsonPrintOptions options;
    options.preserve_proto_field_names = true;
    std::string text;
    const auto status = util::MessageToJsonString(message, &text, options);
    if (!status.ok()) throw std::runtime_error(status.ToString());
    json = nlohmann::json::parse(text);
}

void google::protobuf::from_json(const nlohmann::json& json, Message& message) {
    util::JsonParseOptions options;
    options.ignore_unknown_fields = true;
    message.Clear();
    const auto status = util::JsonStringToMessage(json.dump(), &message, options);
    if (!status.ok()) throw std::runtime_error(status.ToString());
}
