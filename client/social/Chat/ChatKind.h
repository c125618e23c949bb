#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Chat/ChatTypes.h"

// A kind of chat line that carries a record in place of words: a report, an invitation. The feature that reads the
// records registers it, in its own folder:
//
//   static const ChatKind recruiting(ChatType::kApplyGroup, {
//       .text = [](const Json& record) { return "[" + Label::escape(Record::textOr(record, "groupName")) + "]"; },
//       .onTap = [](const Json& record) { FamilyManager::instance().openInvitePanel(record); },
//       .mark = "邀"});
//
// Other players write the records. So whoever reads one takes nothing for granted: Record::textOr and valueOr for its
// fields, Label::escape for its words, which may hold colour tags otherwise.
struct ChatKind {
    using Json = nlohmann::json;
    struct Info {
        std::function<std::string(const Json& record)> text;  // what the line says
        std::function<void(const Json& record)> onTap;
        std::string mark;    // a character, or the name of a painted sign
        std::string posted;  // key of what the player is told when his own line is out
    };

    ChatKind(ChatType type, Info info);
    static const Info* find(ChatType type);  // null: text, or of a feature that is still to come
    // The record of a line; an empty one for what can't be read.
    static Json read(const std::string& content);
};
