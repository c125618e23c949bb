#include "Activity/NewActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Match/MatchManager.h"

// What is recharged within a season of the ranked match. Its page is a tab of the offices.
class ActivitykSeasonRecharge : public SumActivity {
public:
    using SumActivity::SumActivity;
    void changed() const override {
        SumActivity::changed();
        EventDispatcher::instance().dispatcher(match_rank_reward_changed);
    }
};
static const TimedActivity<ActivitykSeasonRecharge> season({NewActivityType::kSeasonRecharge});
