/*
 * Defines the chat messages that invite lords into a room, one kind for the drill ground and one
 * for the towers. Both are built by invitation(), so they share the text layout and the reaction
 * to a tap.
 */
#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Dialog.h"
#include "DrillGround/WarfareTeam.h"
#include "Serialize.h"
#include "Util/Record.h"
#include "platform/Label.h"

namespace {

// An invitation in the chat: somebody is looking for members for his room.
ChatKind::Info invitation(const std::string& kind, const std::string& posted = {}) {
    return {.text =
                [kind](const auto& room) {
                    // Escaped because the name comes out of the chat message. Without a name, the
                    // text ends after the kind, with no colon.
                    const std::string war = Label::escape(warNameIn(room));
                    return Serialize::format("chat_warfare", Serialize::text(kind) + (war.empty() ? "" : "：" + war));
                },
            .onTap =
                [](const auto& room) {
                    constexpr int kSeconds = 30;
                    g_scene->openDialog(
                        "InviteWarfarePopPanel",
                        {{"teamInfo", room}, {"teamType", Record::valueOr(room, "team_type", 0)}, {"time", kSeconds}});
                },
            .mark = "邀",
            .posted = posted};
}

const ChatKind campaignKind(ChatType::kApplyTeamWarfare, invitation("chat_warTeam", "chat_ChatManager_10"));
const ChatKind towerKind(ChatType::kApplyTower, invitation("chat_tower"));

}  // namespace
