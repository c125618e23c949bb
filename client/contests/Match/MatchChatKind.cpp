#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Dialog.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Record.h"
#include "shared/contests/MatchTables.h"

namespace {

void answer(const nlohmann::json& record) {
    const nlohmann::json role = Record::valueOr(record, "role", nlohmann::json::object());
    if (Record::textOr(role, "role_id") == std::to_string(GamePlayer::instance().getPlayerID())) {
        g_scene->showTipByKey("chat_ChatView_3");
    } else if (MatchManager::instance().checkKingWar()) {
        constexpr int kSeconds = 30;
        g_scene->openDialog("InviteMatchPopPanel",
                            {{"role", role}, {"relation", Record::valueOr(record, "relation", 0)}, {"time", kSeconds}});
    }
}

// Returns the text of the invitation. It names the levels that can join the team, if they are known.
std::string textOf(const nlohmann::json& record) {
    const auto band = MatchingRoomConfig::find(Record::valueOr(record, "matchType", -1));
    return band ? Serialize::format("Match_chatLevels", band->Minlevel, band->Maxlevel) : Serialize::text("chat_match");
}

// The chat message that invites players to a team for the match.
const ChatKind invitationKind(ChatType::kApplyMatch,
                              {.text = textOf, .onTap = answer, .mark = "邀", .posted = "chat_ChatManager_10"});

}  // namespace
