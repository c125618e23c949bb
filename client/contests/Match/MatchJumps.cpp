#include <nlohmann/json.hpp>

#include "LegionEntrant/EntrantManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"

// To the ranked match: its map for who is on it, else the way there.
static const ViewUtil::Jump match(
    "JinRuZhengBa",
    [](const nlohmann::json&) {
        const GamePlayer& player = GamePlayer::instance();
        if (player.isInKingMap())
            g_scene->showTips(Serialize::text("Match_inKingWar"));
        else if (EntrantManager::instance().isJoinKingWar())
            g_scene->showTips(Serialize::text("Match_joinedKingWar"));
        else if (!player.isInWorld())
            g_scene->openDialog("MatchPanel");
        else
            switchScene("World.WorldScene");
    },
    "MatchPanel");
