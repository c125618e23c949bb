#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "shared/social/ChatTypes.h"

// A kind of chat line that contains a record instead of words, for example a fight report or an invitation. The feature
// that understands the record registers the kind in its own folder:
//
//   static const ChatKind recruiting(ChatType::kApplyGroup, {
//       .text = [](const auto& record) { return "[" + Label::escape(Record::textOr(record, "groupName")) + "]"; },
//       .onTap = [](const auto& record) { FamilyManager::instance().openInvitePanel(record); },
//       .mark = "邀"});
//
// Other players send the records, so they can contain anything. Read fields with Record::textOr and Record::valueOr,
// and use Label::escape for texts, because they could contain colour tags.
struct ChatKind {
    using Json = nlohmann::json;
    struct Info {
        std::function<std::string(const Json& record)> text;  // returns the text of the line
        std::function<void(const Json& record)> onTap;
        std::string mark;    // a character, or the name of a picture
        std::string posted;  // key of the tip for the player who has sent such a line; empty: no tip
    };

    ChatKind(ChatType type, Info info);
    static const Info* find(ChatType type);  // null for plain text, and for kinds that no feature has registered
    // Returns the record of a line, or an empty record if the content can't be read. Texts longer than 24 characters
    // are cut, because they would fill the chat.
    static Json read(const std::string& content);
};
