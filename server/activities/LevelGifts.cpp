/*
 * Pairs each activity's window with a condition that decides row by row whether the lord has
 * earned a reward, and answers the client's requests for the state through describeActivity.
 * Progress isn't kept here. The conditions compute it at every call from the creation time, the
 * recharges and the list of lords. The legion activity has no such condition: it sends its reward
 * by mail when a day of the activity has ended.
 */
#include <algorithm>

#include "People.h"
#include "Tables.h"
#include "account/Recharge.h"
#include "activities/Activities.h"
#include "contests/Rank.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "shared/activities/QueueTables.h"
#include "shared/activities/RechargeTables.h"
#include "social/Mail.h"

// Rewards for levels, for the days since the lord was created, for recharges and for the place of the lord's legion.
// Also exchanges of items for heroes (铜雀台).

namespace {

enum Id {
    kFirstPay = 1,
    kLogins = 2,
    kGrowthFund = 3,
    kTotalPay = 4,
    kDailyPay = 5,
    kUplevel = 6,
    kGroupBuy = 8,
    kHeroes = 14,
    kZonePay = 118,
    kLegions = 119
};  // rows of ActivityTypeConfig
constexpr int kLegionDays = 7;

// ---------------------------------------------------------------- levels and days

const Activity levels({
    .id = kUplevel,
    .window = always,
    .rewards = rewardsOf<UplevelConfig>([](Peer& peer, const UplevelConfig& row) {
        return attrOf(peer, PlayerAttr::level) >= row.level;
    }),
});
const Rule levelState([](Peer& peer, const msg::msgc12006& request, msg::msgs12006& reply) {
    describeActivity(peer, request.activity_id(), reply);
});

// Counts calendar days, not logins, and the day of creation is day 1. A lord created on server day
// 100 gets 3 on day 102, even if he stayed away on day 101.
int loginDays(Peer& peer) {
    return static_cast<int>(serverDay(now()) - serverDay(peer.role().info.role_create_time()) + 1);
}
const Activity logins({
    .id = kLogins,
    .rewards = rewardsOf<TotalLoginConfig>([](Peer& peer, const TotalLoginConfig& row) {
        return loginDays(peer) >= row.day;
    }),
});
const Rule loginState([](Peer& peer, const msg::msgc12001& request, msg::msgs12001& reply) {
    describeActivity(peer, request.activity_id(), reply);
    reply.set_days(loginDays(peer));
});

// ---------------------------------------------------------------- recharges

Activity::Rewards forPayment(int activityId) {
    // The activities differ only in the id given to yuanPaidIn, which selects the recharges that
    // are compared with the row's amount.
    return rewardsOf<TotalPayConfig>(
        [activityId](Peer& peer, const TotalPayConfig& row) { return yuanPaidIn(peer, activityId) >= row.amount; });
}
const Activity totalPay({.id = kTotalPay, .window = always, .rewards = forPayment(kTotalPay)});
const Activity dailyPay({.id = kDailyPay, .window = today, .days = 1, .rewards = forPayment(kDailyPay)});
const Activity zonePay({
    .id = kZonePay,
    .window =
        [](Peer& peer, int) {
            constexpr int64_t kSoon = 120;
            const int64_t begin = peer.role().info.role_create_time();
            // Both ends are relative to the moment of creation, not to midnight. The window opens
            // two minutes after it and closes 48 hours after it.
            return ActivityWindow{begin + kSoon, begin + 2 * kDaySeconds};
        },
    .rewards = forPayment(kZonePay),
});
const Rule payState([](Peer& peer, const msg::msgc12003& request, msg::msgs12003& reply) {
    describeActivity(peer, request.activity_id(), reply);
    reply.set_pay_num(static_cast<int>(yuanPaidIn(peer, request.activity_id())));
});

// Returns how many lords have recharged today. Some computer-controlled lords count as well, each from a certain time
// of the day on.
int playersWhoPaid() {
    // Spreads the lords over the day. Lord 1 counts from second 37,813 (10:30:13), lord 2 from
    // 75,626 (21:00:26), and lord 3 from 113,439 - 86,400 = 27,039 (07:30:39). The factor shares
    // no divisor with the seconds of a day, so nearby ids never get the same second.
    constexpr int64_t kApart = 37'813;
    const int64_t passed = now() - serverMidnight(now());
    auto count = std::ranges::count_if(lords(), [passed](const Lord& lord) {
        // Each of these lords is left out on every third day, so that about two thirds of them
        // count on a given day.
        return (lord.id + serverDayNow()) % 3 > 0 && lord.id * kApart % kDaySeconds <= passed;
    });
    // A player adds one, however much he has paid today.
    asEachPlayer([&count](Peer& player) { count += yuanPaidSince(player, now()) > 0 ? 1 : 0; });
    return static_cast<int>(count);
}
const Activity groupBuy({
    .id = kGroupBuy,
    .window = firstDays(7),
    .isDaily = true,
    .rewards = rewardsOf<GroupRechargeConfig>([](Peer& peer, const GroupRechargeConfig& row) {
        // The number of payers is shared by the whole server, but the lord must also have paid the
        // row's amount himself today.
        return playersWhoPaid() >= row.players && yuanPaidSince(peer, now()) >= row.amount;
    }),
});
const Rule groupState([](Peer& peer, const msg::msgc12007& request, msg::msgs12007& reply) {
    describeActivity(peer, request.activity_id(), reply);
    reply.set_recharge_role_num(playersWhoPaid());
    reply.set_recharge_price(static_cast<int>(yuanPaidSince(peer, now())));
});

// ---------------------------------------------------------------- others

// The rewards of the growth fund (成长基金) are missions, see growGifts in MissionLines.cpp.
const Activity fund({.id = kGrowthFund, .window = always});
const Rule fundState([](Peer& peer, const msg::msgc12002& request, msg::msgs12002& reply) {
    describeActivity(peer, request.activity_id(), reply);
});
const Activity heroes({.id = kHeroes,
                       .window = always,
                       .exchange = exchangesOf<ExchangeHeroExchangeConfig>(
                           [](Peer&, const ExchangeHeroExchangeConfig&) { return true; })});
const Rule heroState([](Peer& peer, const msg::msgc12013& request, msg::msgs12013& reply) {
    describeActivity(peer, request.activity_id(), reply);
});

// The legions are ranked on the last day of the activity. All places after the third share one row of the table.
void payLegion(Peer& peer, int day) {
    constexpr int kLast = 4;
    const LegionState* legion = legionOf(peer);
    // The handler gets the number of the day that has ended, so the earlier days must be passed
    // over here. A lord without a legion gets no mail.
    if (day < kLegionDays || !legion) return;
    const auto board = boardOf(RankType::Family);
    // A legion that isn't on the board gets the place after the last one: with 12 entries, find
    // returns the end and the place is 13.
    const auto place = std::ranges::find(board, legion->id, &msg::msgrankrank::role_id) - board.begin() + 1;
    ItemCounts reward;
    for (const RewardConfig& row : RewardConfig::rows()) {
        const bool isForPlace = row.rewardid == RewardConfig::kPlaces && row.place() == std::min<int64_t>(place, kLast);
        // Two kinds of rows add up: the one for the place, where place 9 is looked up as 4, and
        // those that every member of a legion gets.
        if (!isForPlace && row.rewardid != RewardConfig::kMembers) continue;
        addItems(reward, row.rewardlist);
        addItems(reward, row.add_reward);
    }
    sendMail(peer.role().id, "军团有礼", "您的军团在排行中名列第" + std::to_string(place) + "，特此奖赏。", reward);
}
const Activity legions({.id = kLegions, .window = firstDays(kLegionDays), .afterDay = payLegion});

// Returns a time on the day on which the lord's recharges reached this sum, or 0 if they haven't.
int64_t timeOfTotal(Peer& peer, int64_t yuan) {
    for (const int64_t day : daysPaidSince(peer)) {
        // Shifts the current time by whole days. Only the day of the result has a meaning; its
        // time of day is that of the call.
        const int64_t time = now() - (serverDayNow() - day) * kDaySeconds;
        // The total minus what was paid from the next day on is the sum up to the end of this day.
        // With 6 yuan on Monday and 30 on Wednesday, a sum of 10 isn't reached on Monday (36 - 30
        // = 6) but on Wednesday (36 - 0 = 36). The first match is returned, so the days must come
        // in ascending order.
        if (yuanPaidSince(peer) - yuanPaidSince(peer, time + kDaySeconds) >= yuan) return time;
    }
    return 0;
}
int64_t timeOfTier(Peer& peer, int tier) {
    // Indexed by tier - 1, so a tier in FirstPayConfig must be 1, 2 or 3.
    constexpr int64_t kYuan[] = {10, 30, 98};
    return timeOfTotal(peer, kYuan[tier - 1]);
}
const Activity firstPays({
    .id = kFirstPay,
    .window = always,
    .rewards = rewardsOf<FirstPayConfig>([](Peer& peer, const FirstPayConfig& row) {
        const int64_t time = timeOfTier(peer, row.tier);
        // The day on which the sum was reached is day 1. A row for day 3 can be claimed two days
        // after it.
        return time > 0 && serverDayNow() - serverDay(time) + 1 >= row.day;
    }),
});
void sendFirstPay(Peer& peer) {
    msg::msgs12000 reply;
    describeActivity(peer, kFirstPay, reply);
    for (int tier = 1; tier <= 3; ++tier) {
        const int64_t time = timeOfTier(peer, tier);
        // The client gets entries only for the tiers that have been reached.
        if (time == 0) continue;
        msg::msgfristpayinfo& paid = *reply.add_pay_list();
        paid.set_pay_id(tier);
        paid.set_pay_time(time);
    }
    peer.send(reply);
}
const Rule firstPay([](Peer& peer, const msg::msgc12000&) { sendFirstPay(peer); });
const RoleRule login([](Peer& peer) { sendFirstPay(peer); });

}  // namespace
