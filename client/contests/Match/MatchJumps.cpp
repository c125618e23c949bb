#include <nlohmann/json.hpp>

#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// To the ranked match: its map for who is on it, else the way there.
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
