#include "Chat/ChatKind.h"

#include <map>
#include <nlohmann/json.hpp>

#include "Util/FindIn.h"
#include "Util/Record.h"

namespace {
std::map<ChatType, ChatKind::Info>& kinds() {
    static std::map<ChatType, ChatKind::Info> all;  // filled when the program starts
    return all;
}
}  // namespace

ChatKind::ChatKind(ChatType type, Info info) { kinds()[type] = std::move(info); }

const ChatKind::Info* ChatKind::find(ChatType type) { return findIn(kinds(), type); }

nlohmann::json ChatKind::read(const std::string& content) { return Record::read(content).value_or(Json::object()); }
