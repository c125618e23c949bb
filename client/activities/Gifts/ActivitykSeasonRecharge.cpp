#include "Activity/NewActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Match/MatchManager.h"

// Rewards for the amount that the player recharges during a match season (赛季充值). Its page is in
// client/contests/Match/MatchSeasonTabs.cpp.
class ActivitykSeasonRecharge : public SumActivity {
public:
    using SumActivity::SumActivity;
    void changed() const override {
        SumActivity::changed();
        EventDispatcher::instance().dispatcher(match_rank_reward_changed);
    }
};
static const TimedActivity<ActivitykSeasonRecharge> season({NewActivityType::kSeasonRecharge});
