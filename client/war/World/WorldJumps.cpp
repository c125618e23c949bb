#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// Missions with the target "SelectCity" open the world map. If the player isn't in a match, they open the dialog for
// entering one.
static const ViewUtil::Jump townsJump("SelectCity", [](const nlohmann::json&) {
    if (GamePlayer::instance().isInWorld())
        switchScene("World.WorldScene");
    else
        ViewUtil::jumpToPanel("JinRuZhengBa", nullptr);
});
