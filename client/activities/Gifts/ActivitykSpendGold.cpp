/*
 * Keeps the ranking of diamond spenders and offers two kinds of rewards for reached amounts. A
 * change of the player's diamonds triggers a new query, and the reply replaces the ranking and the
 * player's own amount. The cumulative rewards read that amount through the manager, so the reply
 * also announces a change for them. Daily recharge rewards are independent of this and choose
 * their rows by the day of the activity.
 */
#include "Gifts/ActivitykSpendGold.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/OpenTaskConfig.h"
#include "shared/lord/PlayerAttr.h"

static const TimedActivity<ActivitykSpendGold> spenders({NewActivityType::kSpendGold});

ActivitykSpendGold::ActivitykSpendGold(int id) : ActivityBase(id) {
    listenReply(&ActivitykSpendGold::onGetActivityInfoReply);
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        // Reacts to gains as well as to spending, because the attribute is the balance and not the
        // amount spent.
        if (change.attrId == PlayerAttr::diamond) ask();
    });
}

void ActivitykSpendGold::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12052>(ownId()); }

void ActivitykSpendGold::onGetActivityInfoReply(const msg::msgs12052& reply) {
    // Replies for another activity id are ignored, or they would overwrite this ranking.
    if (reply.activity_id() != getId()) return;
    m_own = reply.self_consumption();
    m_spenders.clear();
    for (const auto& entry : reply.info_list()) m_spenders.push_back({entry.rank(), entry.name(), entry.value()});
    // getRoleList() promises the order of the ranking, so the entries are sorted by rank whatever
    // order the reply has.
    std::ranges::sort(m_spenders, {}, &Spender::rank);
    // Observers may read the amount and the list at once, so both must be stored before this call.
    changed();
    // The rewards for spent diamonds (ActivitykCumulative) depend on the same amount.
    if (const ActivityBase* rewards = NewActivityManager::instance().getActivity(NewActivityType::kCumulative))
        rewards->changed();
}

// ---------------------------------------------------------------- rewards for the amount

namespace {

class ActivitykCumulative : public SumActivity {
public:
    using SumActivity::SumActivity;
    std::string getUITypeName(int) const override { return "NewActivity.ActivitySumNode"; }
    // Takes the larger of the activity's own amount and the one from the ranking. With 300 here
    // and 500 in the ranking, the result is 500. Without a ranking activity, its part counts as 0.
    int64_t getMyConsumption() const override {
        const auto* all = NewActivityManager::instance().getActivity<ActivitykSpendGold>(NewActivityType::kSpendGold);
        return std::max(SumActivity::getMyConsumption(), all ? all->getMyConsumption() : 0);
    }
    std::string getDesc(const OpenTaskConfig& row) const override {
        return Serialize::format("Celebration_spend", row.progress);
    }
};
const TimedActivity<ActivitykCumulative> cumulative({NewActivityType::kCumulative});

// Rewards for the recharged amount of a day (每日充值). Each day has its own rewards.
class ActivitykDailyRecharge : public SumActivity {
public:
    using SumActivity::SumActivity;
    std::string getUITypeName(int) const override { return "NewActivity.ActivitySumNode"; }
    std::string getDesc(const OpenTaskConfig& row) const override {
        return Serialize::format("Celebration_recharge", row.progress);
    }

protected:
    // With a start time, only the rows of the current day are on offer: on day 3, those with
    // open_num 3. A start time of 0 puts all rows on offer.
    bool isOnOffer(const OpenTaskConfig& row) const override {
        return getStartTime() == 0 || row.open_num == getActivityCreateDays();
    }
    bool isDaily() const override { return true; }
};
const TimedActivity<ActivitykDailyRecharge> daily({NewActivityType::kDailyRecharge});

}  // namespace
