#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// Missions with the target "SelectCity" open the world map. If the player is neither in a match nor in the war for the
// throne, they open the dialog for entering a match.
static const ViewUtil::Jump townsJump("SelectCity", [](const nlohmann::json&) {
    if (GamePlayer::instance().isInWorld())
        switchScene("World.WorldScene");
    else
        ViewUtil::jumpToPanel("JinRuZhengBa", nullptr);
});
