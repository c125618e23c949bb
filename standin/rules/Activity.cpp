/*
 * Answers the client's questions about activities and pays their rewards. What was taken is kept
 * as pairs of activity and row, in the day's state for daily activities and in the lasting state
 * for the others, and takenOf picks the right one. The handlers that describe an activity and the
 * one that pays it use the same helpers for payments, days and players, so what is shown is what
 * is checked. A login also sends two of these answers unasked.
 */
#include <algorithm>
#include <set>

#include "Activity/QueueTables.h"
#include "Items.h"
#include "Recharge.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "proto/Activity.pb.h"

// Activities: which run, how far the lord is, and their rewards, which are paid by the client's own tables.

namespace {

// These numbers travel in the messages and are stored in the taken pairs, so changing one orphans
// what was already recorded under it.
enum Activity {
    kTotalLogin = 2,
    kTotalPay = 4,
    kDailyPay = 5,
    kUplevel = 6,
    kOnlineGift = 7,
    kGroupBuy = 8,
    kZonePay = 118,
    kLegions = 119
};
constexpr int kNotReached = 10712;
constexpr int kOthersWhoPaid = 9;

// One type for two places: the day's state and the lasting state each hold a set of their own.
struct ActivityRewards {
    std::set<std::pair<int, int>> rewards;  // activity and row
    FIELDS(rewards);
};

// Decides both where taken rewards are kept and which payments count. The two must agree, or a
// reward earned daily could be taken just once.
bool isDaily(int activityId) { return activityId == kDailyPay || activityId == kGroupBuy; }
// A reference into the role's state, so that an insert by the caller is kept.
std::set<std::pair<int, int>>& takenOf(Peer& peer, int activityId) {
    return (isDaily(activityId) ? peer.role().today<ActivityRewards>() : peer.role().state<ActivityRewards>()).rewards;
}

// Daily activities see what was paid today, the others everything the lord ever paid.
int paid(Peer& peer, int activityId) {
    return static_cast<int>(isDaily(activityId) ? peer.role().today<RechargedToday>().yuan
                                                : peer.role().info.total_recharge_num());
}
// Either 9 or 10: the lord adds himself once he has paid something today.
int playersWhoPaid(Peer& peer) { return kOthersWhoPaid + (paid(peer, kGroupBuy) > 0 ? 1 : 0); }
// The day of creation counts as 1: a role made on day 100 has 3 login days on day 102. Days pass
// whether or not the lord logs in.
int loginDays(Peer& peer) {
    return static_cast<int>(serverDay(now()) - serverDay(peer.role().info.role_create_time()) + 1);
}

const Rule windows([](Peer& peer, const msg::msgc12009&, msg::msgs12009& reply) {
    constexpr int64_t kForEver = -1, kSoon = 120;
    const int64_t begin = peer.role().info.role_create_time(), today = serverMidnight(now());
    const auto add = [&](int id, int64_t start, int64_t end) {
        msg::msgactivity& entry = *reply.add_activity_time_list();
        entry.set_activity_id(id);
        entry.set_start_time(start);
        entry.set_end_time(end);
        entry.set_start_level(1);
    };
    // The casts give the list a single element type, as a plain number and enum values don't mix
    // in it.
    for (const int id : {3, static_cast<int>(kTotalPay), static_cast<int>(kUplevel)}) add(id, kForEver, kForEver);
    // The window ends one second before the next midnight, so two days never overlap.
    add(kDailyPay, today, today + kDaySeconds - 1);
    add(kGroupBuy, begin, begin + 7 * kDaySeconds);
    add(kLegions, begin, begin + 7 * kDaySeconds);
    // Opens 120 seconds after the role was made, but its end is still reckoned from the creation,
    // two days on.
    add(kZonePay, begin + kSoon, begin + 2 * kDaySeconds);
});

// A template because the replies are different messages that share only add_reward_list. The set
// holds several activities, hence the filter.
template <class Reply>
void describeTaken(Peer& peer, int activityId, Reply& reply) {
    for (const auto& [activity, row] : takenOf(peer, activityId)) {
        if (activity == activityId) reply.add_reward_list(row);
    }
}

void sendFirstPay(Peer& peer) {
    msg::msgs12000 reply;
    reply.set_activity_id(1);
    // The list stays empty until the lord has paid something, which tells the client that the
    // first payment is still to come.
    if (paid(peer, kTotalPay) > 0) reply.add_pay_list()->set_pay_id(1);
    peer.send(reply);
}
const Rule firstPay([](Peer& peer, const msg::msgc12000&) { sendFirstPay(peer); });
const RoleRule login([](Peer& peer) {
    sendFirstPay(peer);
    msg::msgs12005 gifts;
    gifts.set_activity_id(kOnlineGift);
    describeTaken(peer, kOnlineGift, gifts);
    peer.send(gifts);
});

const Rule totalLogin([](Peer& peer, const msg::msgc12001& request, msg::msgs12001& reply) {
    describeTaken(peer, request.activity_id(), reply);
    reply.set_days(loginDays(peer));
});
const Rule totalPay([](Peer& peer, const msg::msgc12003& request, msg::msgs12003& reply) {
    describeTaken(peer, request.activity_id(), reply);
    // The id in the request decides whether this is today's sum or the total.
    reply.set_pay_num(paid(peer, request.activity_id()));
});
const Rule uplevel([](Peer& peer, const msg::msgc12006& request, msg::msgs12006& reply) {
    describeTaken(peer, request.activity_id(), reply);
});
const Rule groupBuy([](Peer& peer, const msg::msgc12007& request, msg::msgs12007& reply) {
    describeTaken(peer, request.activity_id(), reply);
    reply.set_recharge_role_num(playersWhoPaid(peer));
    reply.set_recharge_price(paid(peer, request.activity_id()));
});

const Rule take([](Peer& peer, const msg::msgc12004& request, msg::msgs12004&) {
    const int activityId = request.activity_id(), id = request.id();
    // Generic over the row type, as each table has its own. The condition is passed as a function
    // because it can only be asked once the row is known to exist.
    const auto pay = [&](const auto* row, const auto& isReached) {
        // A row with activity_id 0 fits each activity that uses its table; otherwise the ids must
        // match. It matters for TotalPayConfig, which serves three activities.
        const bool isOwn = row && (row->activity_id == 0 || row->activity_id == activityId);
        // The emplace comes last, so an unreached reward isn't recorded, and it fails for one
        // already taken. Nothing is paid before all three tests pass.
        if (!isOwn || !isReached(*row) || !takenOf(peer, activityId).emplace(activityId, id).second)
            refuse(kNotReached);
        giveItems(peer, row->reward);
    };
    switch (activityId) {
        case kTotalLogin:
            return pay(TotalLoginConfig::find(id), [&](const auto& row) { return loginDays(peer) >= row.day; });
        case kTotalPay:
        case kDailyPay:
        case kZonePay:
            return pay(TotalPayConfig::find(id), [&](const auto& row) { return paid(peer, activityId) >= row.amount; });
        case kUplevel:
            return pay(UplevelConfig::find(id),
                       [&](const auto& row) { return attrOf(peer, PlayerAttr::level) >= row.level; });
        case kGroupBuy:
            return pay(GroupRechargeConfig::find(id), [&](const auto& row) {
                // Both conditions count: a row for 10 players can only be reached if the lord has
                // paid today, since the others are 9.
                return playersWhoPaid(peer) >= row.players && paid(peer, activityId) >= row.amount;
            });
        default: refuse(kNotReached);
    }
});

}  // namespace
