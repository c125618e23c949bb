/*
 * Registers the red dots for recruiting: one for common draws, one for the free draw and the
 * boxes, and one at the entrance for both. Each names the events after which its check has to run
 * again.
 */
#include "Bag/DepotManager.h"
#include "Recruit/RecruitManager.h"
#include "RedDot/RedDotManager.h"

namespace {
bool hasOrders() {
    const RecruitManager& recruiting = RecruitManager::instance();
    return recruiting.getRecruitmentOrder() >= recruiting.getRecruitCost(ExtractType::kSingleCommon).count;
}

bool isDrawOrBoxReady() {
    const RecruitManager& recruiting = RecruitManager::instance();
    return recruiting.getLeftTime() <= 0 || recruiting.getIsCanReward();
}
}  // namespace

static const RedDot commonDot({.node = "RecruitPanel.recruit1", .events = {item_zml_changed}, .check = hasOrders});
static const RedDot specialDot({.node = "RecruitPanel.free",
                                .events = {recruit_zhongjin_cd_changed},
                                .check = isDrawOrBoxReady});
// Combines both checks, so it needs the events of both.
static const RedDot doorDot({.node = "sceneUI.panel_btns.recruit",
                             .events = {item_zml_changed, recruit_zhongjin_cd_changed},
                             .check = [] { return hasOrders() || isDrawOrBoxReady(); }});
