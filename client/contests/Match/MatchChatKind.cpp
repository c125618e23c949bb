#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Dialog.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Record.h"

namespace {

void answer(const nlohmann::json& record) {
    const nlohmann::json role = Record::valueOr(record, "role", nlohmann::json::object());
    if (Record::textOr(role, "role_id") == std::to_string(GamePlayer::instance().getPlayerID())) {
        g_scene->showTips(Serialize::text("chat_ChatView_3"));
    } else if (MatchManager::instance().checkKingWar()) {
        constexpr int kSeconds = 30;
        g_scene->openDialog("InviteMatchPopPanel",
                            {{"role", role}, {"relation", Record::valueOr(record, "relation", 0)}, {"time", kSeconds}});
    }
}

// Into a team for the ranked match.
const ChatKind invitation(ChatType::kApplyMatch, {.text = [](const auto&) { return Serialize::text("chat_match"); },
                                                  .onTap = answer,
                                                  .mark = "邀",
                                                  .posted = "chat_ChatManager_10"});

}  // namespace
