#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"

// Missions about towns lead to the open world, or to the match that is fought there.
static const ViewUtil::Jump townsJump("SelectCity", [](const nlohmann::json&) {
    if (GamePlayer::instance().isInWorld())
        switchScene("World.WorldScene");
    else
        ViewUtil::jumpToPanel("JinRuZhengBa", nullptr);
});
