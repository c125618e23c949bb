/*
 * Keeps the registered kinds by chat type, and turns the content of a record line into JSON with
 * shortened texts.
 */
#include "Chat/ChatKind.h"

#include <map>
#include <nlohmann/json.hpp>

#include "Util/FindIn.h"
#include "Util/Record.h"
#include "platform/Utf8.h"

namespace {
std::map<ChatType, ChatKind::Info>& kinds() {
    static std::map<ChatType, ChatKind::Info> all;  // filled when the program starts
    return all;
}

void cutTexts(nlohmann::json& value) {
    constexpr int kLongest = 24;
    if (value.is_string()) value = std::string(Utf8::head(value.get_ref<const std::string&>(), kLongest));
    if (!value.is_structured()) return;
    // Reaches texts at any depth of arrays and objects. Keys and numbers stay as they are.
    for (auto& inner : value) cutTexts(inner);
}

}  // namespace

// A second registration for the same type replaces the first.
ChatKind::ChatKind(ChatType type, Info info) { kinds()[type] = std::move(info); }

const ChatKind::Info* ChatKind::find(ChatType type) { return findIn(kinds(), type); }

nlohmann::json ChatKind::read(const std::string& content) {
    Json record = Record::read(content).value_or(Json::object());
    cutTexts(record);
    return record;
}
