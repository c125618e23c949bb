/*
 * Turns the guide record of a mission into one action: a change of scene, a jump to a panel, or a
 * tip.
 */
#include "Unlocks/GuideManager.h"

#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Record.h"

void GuideManager::triggerAncGuider(const nlohmann::json& guide) {
    if (isInGuide()) return;
    constexpr int kFightForCities = 2, kOtherScene = 8;
    const int id = Record::valueOr(guide, "id", 0);
    // Id 8 also needs the right toScene. A record without an id counts as 0 and gets the tip.
    const bool leadsToWorld =
        id == kFightForCities || (id == kOtherScene && Record::textOr(guide, "toScene") == "WorldScene");
    if (!leadsToWorld)
        g_scene->showTipByKey("UI_notOpen");
    else if (GamePlayer::instance().isInWorld())
        switchScene("World.WorldScene");
    else
        ViewUtil::jumpToPanel("JinRuZhengBa", nullptr);
}
