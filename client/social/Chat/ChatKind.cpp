#include "Chat/ChatKind.h"

#include <map>
#include <nlohmann/json.hpp>

#include "Util/Record.h"

namespace {
std::map<ChatType, ChatKind::Info>& kinds() {
    static std::map<ChatType, ChatKind::Info> all;  // filled before the game starts
    return all;
}
}  // namespace

ChatKind::ChatKind(ChatType type, Info info) { kinds()[type] = std::move(info); }

const ChatKind::Info* ChatKind::find(ChatType type) {
    const auto found = kinds().find(type);
    return found == kinds().end() ? nullptr : &found->second;
}

nlohmann::json ChatKind::read(const std::string& content) { return Record::read(content).value_or(Json::object()); }
