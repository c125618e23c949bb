/*
 * Static objects register two red dots, a feature upgrade and a jump for the saint buttons. The
 * level dot and the upgrade share canRiseAsSaint, so they can't disagree about whether a level can
 * be gained.
 */
#include "Hero/HeroManager.h"
#include "RedDot/RedDotManager.h"
#include "Saint/SaintUpgradePanel.h"
#include "UI/ViewUtil.h"
#include "Unlocks/FunctionNoticeManager.h"

static bool canRiseAsSaint() { return HeroManager::instance().getSaintInfo().canUpgradeSaintLev(); }
static const RedDot levelDot({.node = "sceneUI.saint_btns.saint", .events = {saint_change}, .check = canRiseAsSaint});
static const FeatureUpgrade saintStep(FunctionOpenId::kSaint, canRiseAsSaint);
static const ViewUtil::Jump saintJump("SaintUpgradePanel", [](const nlohmann::json&) { openSaint(); });

static const RedDot boxesDot({
    .node = "sceneUI.saint_btns.saintBox",
    .events = {saint_change},
    .check = [] { return HeroManager::instance().getSaintInfo().hasSanitRewardOpen(); },
});
