/*
 * Converts protobuf messages to JSON and back in two forms: by field names, or packed as an object
 * whose single key holds the serialized bytes. The living PackedMessages decide how a message is
 * written, while reading goes by the key it finds. Failures of protobuf are thrown as
 * runtime_error.
 */
#include "MessageJson.h"

#include <google/protobuf/util/json_util.h>
#include <google/protobuf/wrappers.pb.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

using namespace google::protobuf;

namespace {

constexpr const char* kPacked = "@";  // the one field of what was written as its bytes

nlohmann::json write(const Message& message) {
    util::JsonPrintOptions options;
    // Otherwise protobuf would turn names such as progress_list into progressList.
    options.preserve_proto_field_names = true;
    std::string text;
    const auto status = util::MessageToJsonString(message, &text, options);
    if (!status.ok()) throw std::runtime_error(status.ToString());
    return nlohmann::json::parse(text);
}

void read(const nlohmann::json& json, Message& message) {
    util::JsonParseOptions options;
    // A record with a field that the message no longer has can still be read.
    options.ignore_unknown_fields = true;
    message.Clear();
    const auto status = util::JsonStringToMessage(json.dump(), &message, options);
    if (!status.ok()) throw std::runtime_error(status.ToString());
}

}  // namespace

int PackedMessages::s_count = 0;

void google::protobuf::to_json(nlohmann::json& json, const Message& message) {
    if (!PackedMessages::areWanted()) return void(json = write(message));
    BytesValue bytes;
    message.SerializePartialToString(bytes.mutable_value());
    // A BytesValue becomes a plain base64 string in JSON.
    json = nlohmann::json::object({{kPacked, write(bytes)}});
}

void google::protobuf::from_json(const nlohmann::json& json, Message& message) {
    if (!json.is_object() || !json.contains(kPacked)) return read(json, message);
    BytesValue bytes;
    read(json.at(kPacked), bytes);
    if (!message.ParsePartialFromString(bytes.value())) throw std::runtime_error("a message is broken");
}
