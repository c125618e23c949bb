#include <nlohmann/json.hpp>

#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// Opens the map if the player is in a match, and the main dialog of the match otherwise. If the emperor war (皇帝战)
// keeps him from matches, only a tip appears.
static const ViewUtil::Jump matchJump(
    "JinRuZhengBa",
    [](const nlohmann::json&) {
        if (!MatchManager::instance().checkKingWar()) return;
        if (!GamePlayer::instance().isInWorld())
            g_scene->openDialog("MatchPanel");
        else
            switchScene("World.WorldScene");
    },
    "MatchPanel");
