#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// Missions with the target "SelectCity" open the world map if the player has entered a match or the emperor war.
// Otherwise, they do the same as missions with the target "JinRuZhengBa" (MatchJumps.cpp).
static const ViewUtil::Jump townsJump("SelectCity", [](const nlohmann::json&) {
    if (GamePlayer::instance().isInWorld())
        switchScene("World.WorldScene");
    else
        ViewUtil::jumpToPanel("JinRuZhengBa", nullptr);
});
