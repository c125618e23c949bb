#include "MessageJson.h"

#include <google/protobuf/util/json_util.h>
#include <google/protobuf/wrappers.pb.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

using namespace google::protobuf;

namespace {

constexpr const char* kPacked = "@";  // the name of the only JSON field if a message was written as bytes

nlohmann::json write(const Message& message) {
    util::JsonPrintOptions options;
    options.preserve_proto_field_names = true;
    std::string text;
    const auto status = util::MessageToJsonString(message, &text, options);
    if (!status.ok()) throw std::runtime_error(status.ToString());
    return nlohmann::json::parse(text);
}

util::Status readWhole(const nlohmann::json& json, Message& message) {
    util::JsonParseOptions options;
    options.ignore_unknown_fields = true;
    message.Clear();
    return util::JsonStringToMessage(json.dump(), &message, options);
}

// Reads as much as possible: if a field or an entry of a list is invalid, the others are still read. The function then
// throws, but `message` contains the valid ones.
void read(const nlohmann::json& json, Message& message) {
    const auto status = readWhole(json, message);
    if (status.ok()) return;
    message.Clear();
    const nlohmann::json parts = json.is_object() ? json : nlohmann::json::object();
    const std::unique_ptr<Message> part(message.New());
    for (const auto& [name, value] : parts.items()) {
        for (const auto& one : value.is_array() ? value : nlohmann::json::array({value})) {
            if (readWhole({{name, value.is_array() ? nlohmann::json::array({one}) : one}}, *part).ok())
                message.MergeFrom(*part);
        }
    }
    throw std::runtime_error(status.ToString());
}

}  // namespace

int PackedMessages::s_count = 0;

void google::protobuf::to_json(nlohmann::json& json, const Message& message) {
    if (!PackedMessages::areWanted()) return void(json = write(message));
    BytesValue bytes;
    message.SerializePartialToString(bytes.mutable_value());
    json = nlohmann::json::object({{kPacked, write(bytes)}});
}

void google::protobuf::from_json(const nlohmann::json& json, Message& message) {
    if (!json.is_object() || !json.contains(kPacked)) return read(json, message);
    BytesValue bytes;
    read(json.at(kPacked), bytes);
    if (!message.ParsePartialFromString(bytes.value())) throw std::runtime_error("a saved message can't be read");
}
