/*
 * Lets lords open boxes and send blessings as two separate activities with separate progress. Both
 * store it in the common activity records, but each reads them in its own way. For the boxes,
 * claimedRowsOf() holds those whose lock was bought, and exchangedOf() counts how often each was
 * opened. For the blessings, entry 0 of exchangedOf() counts those sent, and claimedRowsOf() holds
 * the rewards taken.
 */
#include "Metadatas/ArgConfig.h"
#include "account/Recharge.h"
#include "activities/Activities.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/SpringTables.h"

// The gifts of the spring festival: boxes that can be opened once for each day of the festival (新春宝箱), even on a
// later day, and rewards for blessings (新春祈福).

namespace {

constexpr int kBoxes = 53, kBlessings = 54;  // rows of ActivityTypeConfig

// ---------------------------------------------------------------- boxes

enum Lock {
    kNone,
    kPrice
};
// A lock of 0 is open to all, and 1 needs a purchase. A higher one needs a recharge, so {2, 30}
// opens once 30 yuan are paid in the activity.
bool isUnlocked(Peer& peer, const SpringFestivalBoxConfig& box) {
    const int lock = box.ulock.at(0);
    if (lock <= kNone) return true;
    return lock == kPrice ? claimedRowsOf(peer, kBoxes).contains(box.id) : yuanPaidIn(peer, kBoxes) >= box.ulock.at(1);
}
// The days before the box was unlocked count too. On day 3, a box opened once has 2 claims left,
// and one unlocked only today has 3.
int claimsLeft(Peer& peer, const SpringFestivalBoxConfig& box) {
    return isUnlocked(peer, box) ? activityDay(peer, kBoxes) - exchangedOf(peer, kBoxes)[box.id] : 0;
}

ItemCounts openBox(Peer& peer, int, int id) {
    const auto box = SpringFestivalBoxConfig::find(id);
    if (!box || claimsLeft(peer, *box) <= 0) refuse(kNotEarned);
    // Uses up one claim. The items are only returned here, and giving them is left to the caller.
    ++exchangedOf(peer, kBoxes)[id];
    return box->reward;
}
const Activity boxes({.id = kBoxes, .window = byCalendar, .rewards = {openBox, idsOf<SpringFestivalBoxConfig>}});

const Rule boxState([](Peer& peer, const msg::msgc12041&, msg::msgs12041& reply) {
    reply.set_activity_id(kBoxes);
    reply.set_recharge_num(static_cast<int>(yuanPaidIn(peer, kBoxes)));
    for (const SpringFestivalBoxConfig& box : SpringFestivalBoxConfig::rows()) {
        if (isUnlocked(peer, box)) reply.add_ulock_list(box.id);
        // The two lists run in parallel, so an id and its number of claims must be added together.
        if (const int claims = claimsLeft(peer, box); claims > 0) {
            reply.add_reward_id_list(box.id);
            reply.add_reward_times_list(claims);
        }
    }
});
const Rule unlock([](Peer& peer, const msg::msgc12042& request, msg::msgs12042&) {
    const auto box = SpringFestivalBoxConfig::find(request.reward_id());
    // The check of isUnlocked() keeps a lord from paying twice for the same box.
    if (!box || box->ulock.at(0) != kPrice || isUnlocked(peer, *box) || !isRunning(peer, kBoxes))
        refuse(kConditionNotMet);
    // For this kind of lock the second number is a price in diamonds, not a sum in yuan. The box
    // is entered as bought only after the payment.
    refuseIf(spend(peer, {{Item::diamond, box->ulock.at(1)}}));
    claimedRowsOf(peer, kBoxes).insert(box->id);
});
const Rule takeBox([](Peer& peer, const msg::msgc12043& request, msg::msgs12043&) {
    claimReward(peer, kBoxes, request.reward_id());
});

// ---------------------------------------------------------------- blessings

int& sentBy(Peer& peer) { return exchangedOf(peer, kBlessings)[0]; }
// The thresholds of the rewards are compared with this value, not with the number of blessings
// sent.
int blessingOf(Peer& peer) { return sentBy(peer) * SpringFestivalFuConfig::kBlessing; }

const Activity blessings({
    .id = kBlessings,
    .window = byCalendar,
    .rewards = rewardsOf<SpringFestivalFuConfig>([](Peer& peer, const auto& row) {
        return blessingOf(peer) >= row.ulock.at(0);
    }),
});

const Rule blessingState([](Peer& peer, const msg::msgc12044&, msg::msgs12044& reply) {
    reply.set_activity_id(kBlessings);
    reply.set_current_bless(blessingOf(peer));
    for (const int id : claimedRowsOf(peer, kBlessings)) reply.add_reward_id_list(id);
});
const Rule bless([](Peer& peer, const msg::msgc12045&, msg::msgs12045&) {
    if (!isRunning(peer, kBlessings)) refuse(kConditionNotMet);
    // Each blessing costs one item, and the counter rises only once that is spent.
    refuseIf(spend(peer, {{static_cast<int>(ArgConfig::getNumber("activity_54_cost_item")), 1}}));
    ++sentBy(peer);
});
const Rule takeBlessing([](Peer& peer, const msg::msgc12046& request, msg::msgs12046&) {
    claimReward(peer, kBlessings, request.reward_id());
});

}  // namespace
