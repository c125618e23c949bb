#include <algorithm>
#include <numeric>

#include "Careers.h"
#include "account/Recharge.h"
#include "activities/Activities.h"
#include "items/Pool.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/RechargeTables.h"

// Rewards for the daily sign-in (每日签到), for recharges on one or several days, and for the diamonds that the lords
// of the server spend together (全服消费).

namespace {

using namespace NewActivityType;

// ---------------------------------------------------------------- signing in

struct SignedToday {
    bool isDone = false;
    SAVED_AS("SignedToday", isDone);
};

// Each round has 30 days. The first one begins on the day on which the lord was created.
const Activity signing({
    .id = kSignInDaily,
    .window =
        [](Peer& peer, int) {
            constexpr int64_t kRound = 30 * kDaySeconds;
            const int64_t made = serverMidnight(peer.role().info.role_create_time());
            const int64_t begin = made + (now() - made) / kRound * kRound;
            return ActivityWindow{begin, begin + kRound - 1};
        },
    .days = 30,
});

const Rule signState([](Peer& peer, const msg::msgc12025&, msg::msgs12025& reply) {
    describeActivity(peer, kSignInDaily, reply);
    reply.set_have_reward(!peer.role().today<SignedToday>().isDone);
});

const Rule sign([](Peer& peer, const msg::msgc12026&, msg::msgs12026&) {
    auto& days = claimedRowsOf(peer, kSignInDaily);
    const int today = static_cast<int>(days.size()) + 1;
    const auto row = DaySignConfig::find(today);
    if (!row || !isRunning(peer, kSignInDaily) || std::exchange(peer.role().today<SignedToday>().isDone, true))
        refuse(kNotEarned);
    days.insert(today);
    ItemCounts gains{row->reward};
    for (const CumulativeSignConfig& box : CumulativeSignConfig::rows()) {
        if (box.days == today) gains.insert(gains.end(), box.reward.begin(), box.reward.end());
    }
    giveItems(peer, gains);
});

// ---------------------------------------------------------------- one recharge a day

// The reward requires a larger recharge from players who have paid more before today.
int64_t paidBefore(Peer& peer) { return yuanPaidSince(peer) - yuanPaidSince(peer, now()); }
int64_t targetOf(Peer& peer) {
    constexpr int kLow = 328, kHigh = 648;
    return paidBefore(peer) < kLow ? kLow : kHigh;
}

// There is only one reward per day, so the row in the request doesn't matter.
ItemCounts takeSingle(Peer& peer, int activityId, int) {
    const int day = activityDay(peer, activityId);
    const auto row = LimitRechargeConfig::of(day, paidBefore(peer));
    if (!row || largestPaymentToday(peer) < targetOf(peer) || !claimedRowsOf(peer, activityId).insert(day).second)
        refuse(kNotEarned);
    return row->reward;
}
const Activity single({
    .id = kLimitRecharge,
    .window = byCalendar,
    .isDaily = true,
    .rewards = {takeSingle, [] { return std::vector{0}; }},
});

const Rule singleState([](Peer& peer, const msg::msgc12018&, msg::msgs12018& reply) {
    const int day = activityDay(peer, kLimitRecharge);
    reply.set_activity_id(kLimitRecharge);
    reply.set_total_pay(static_cast<int>(paidBefore(peer)));
    reply.set_task_pay(static_cast<int>(targetOf(peer)));
    reply.set_cur_pay(static_cast<int>(largestPaymentToday(peer)));
    reply.set_reward(claimedRowsOf(peer, kLimitRecharge).contains(day));
    reply.set_days(day);
});

const Rule singleReward([](Peer& peer, const msg::msgc12019&, msg::msgs12019&) {
    claimReward(peer, kLimitRecharge, 0);
});

// ---------------------------------------------------------------- day after day

std::vector<int64_t> daysPaid(Peer& peer, int activityId) {
    const auto window = windowOf(peer, activityId);
    return window ? daysPaidSince(peer, std::max<int64_t>(window->begin, 0)) : std::vector<int64_t>();
}

// `number` is the position of the reward in the series. The rewards can only be taken in this order.
ItemCounts takeNext(Peer& peer, int activityId, int number) {
    auto& taken = claimedRowsOf(peer, activityId);
    const auto row = std::ranges::find_if(ContinuousPayConfig::rows(), [&](const ContinuousPayConfig& each) {
        return each.activity_id == activityId && each.days == number;
    });
    if (row == ContinuousPayConfig::rows().end() || static_cast<int>(taken.size()) + 1 != number ||
        static_cast<int>(daysPaid(peer, activityId).size()) < number)
        refuse(kNotEarned);
    taken.insert(row->id);
    ItemCounts reward = row->reward;
    addItems(reward, row->box);
    return reward;
}
std::vector<int> streakNumbers() {
    std::vector<int> numbers(ContinuousPayConfig::rows().size());
    std::iota(numbers.begin(), numbers.end(), 1);
    return numbers;
}
const Activity streak({.id = kContinuePay, .window = byCalendar, .rewards = {takeNext, streakNumbers}});
const Activity labourStreak({.id = kLaborContinuePay, .window = byCalendar, .rewards = {takeNext, streakNumbers}});

const Rule streakState([](Peer& peer, const msg::msgc12029& request, msg::msgs12029& reply) {
    const int id = request.activity_id();
    describeActivity(peer, id, reply);
    const int today = activityDay(peer, id);
    reply.set_activity_day(today);
    for (const int64_t day : daysPaid(peer, id)) reply.add_day(today - static_cast<int>(serverDayNow() - day));
});

// ---------------------------------------------------------------- spending of the whole server

// The diamonds that computer-controlled lords and players have spent together. The sum is stored, because at the end of
// the day the server needs it for each box of each player.
struct SpentByAll {
    int64_t time = -1, since = 0, byLords = 0;
    std::optional<int64_t> sum;  // only for a past second, in which nobody can spend any more
};
int64_t spentByAll(Peer& peer) {
    const auto window = windowOf(peer, kEntireConsume);
    if (!window) return 0;
    auto& last = World::instance().states.get<SpentByAll>();
    if (last.time != now() || last.since != window->begin) {
        last = {now(), window->begin};
        for (const Lord* lord : allLords())
            last.byLords += doneSince(*lord, ProgressType::kDiamondsSpent, window->begin);
    }
    if (last.sum) return *last.sum;
    int64_t spent = last.byLords;
    asEachRival(peer, kEntireConsume, [&spent](Peer& player) { spent += diamondsSpentIn(player, kEntireConsume); });
    if (now() < World::instance().present()) last.sum = spent;
    return spent;
}
const Activity consumption({
    .id = kEntireConsume,
    .window = byCalendar,
    .rewards = rewardsOf<SeverConsumptionConfig>([](Peer& peer, const SeverConsumptionConfig& box) {
        return box.money <= spentByAll(peer);
    }),
});
const Rule consumptionState([](Peer& peer, const msg::msgc12030&, msg::msgs12030& reply) {
    describeActivity(peer, kEntireConsume, reply);
    reply.set_personal_consumption(static_cast<int>(diamondsSpentIn(peer, kEntireConsume)));
    reply.set_all_consumption(spentByAll(peer));
});

}  // namespace
