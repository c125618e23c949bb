/*
 * Decides when the red dots for match rewards are lit: one on the scene's office button and two on
 * tabs of MatchOfficePanel. Each dot names the events after which its check matters again, and the
 * checks read the current state from the managers.
 */
#include "Activity/NewActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "shared/contests/MatchingConfig.h"

namespace {

bool hasPay() {
    constexpr int kOffice = 12;
    const MatchManager& match = MatchManager::instance();
    // Tier 0 means that the server hasn't sent the player's data yet, so the reward flags say
    // nothing so far.
    if (match.getRankLv() == 0 || GamePlayer::instance().checkOpenlvLimit(kOffice)) return false;
    bool isReady = !match.isGotDailyReward();
    for (int tier = 1; tier <= kMaxMatchRankLv; ++tier) isReady = isReady || match.canPickUpLevelReward(tier);
    return isReady;
}

bool hasRechargeReward() {
    const auto* season = NewActivityManager::instance().getActivity<SumActivity>(NewActivityType::kSeasonRecharge);
    // A missing activity or an unknown state counts as no reward.
    return season && season->getAllObjectState().value_or(false);
}

// Must stay above the dots: objects in one source file are initialized in the order of their
// definitions, and the dots read this list.
const std::vector<EventKey> payEvents{rank_level_history_change, match_rank_reward_changed, match_daily_reward_changed,
                                      match_rank_reward_refresh};
const RedDot doorDot({
    .node = "sceneUI.huodong.office",
    .events = payEvents,
    .check = [] { return hasPay() || hasRechargeReward(); },
});
const RedDot tabDot({.node = "MatchOfficePanel.tep1", .events = payEvents, .check = hasPay});
const RedDot rechargesDot({.node = "MatchOfficePanel.tep3", .events = payEvents, .check = hasRechargeReward});

}  // namespace
