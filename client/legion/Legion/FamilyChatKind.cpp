#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Legion/FamilyManager.h"
#include "Serialize.h"
#include "Util/Record.h"
#include "platform/Label.h"

// The chat message of a legion that looks for members. A tap opens the invitation, or shows why the player can't accept
// it.
static const ChatKind recruitingKind(
    ChatType::kApplyGroup, {.text =
                                [](const auto& record) {
                                    return Serialize::format("chat_group",
                                                             Label::escape(Record::textOr(record, "groupName")));
                                },
                            .onTap = [](const auto& record) { FamilyManager::instance().openInvitePanel(record); },
                            .mark = "募",
                            .posted = "chat_groupPosted"});
