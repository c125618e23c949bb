/*
 * Lets a lord study stratagems: each study hands over its item at once and adds its time to one
 * cooldown that all of them share. The cooldown is stored as the moment it ends, so it runs down
 * without a timer, and diamonds can clear it. Using a stratagem counts towards a mission.
 */
#include <algorithm>

#include "Items.h"
#include "Missions.h"
#include "PlanShop/PlanShopUtil.h"
#include "Tables.h"
#include "Titles.h"
#include "proto/Shop.pb.h"

// Stratagems: studies, which share a cooldown, and their use.

namespace {

constexpr int kWaits = 11305;
constexpr int64_t kMostCooldown = 36000;

struct Studies {
    int64_t end = 0;
    // An end in the past gives 0, so a role that never studied is free at once.
    int64_t left() const { return std::max<int64_t>(0, end - now()); }
    void set(int64_t seconds) { end = now() + seconds; }
    FIELDS(end);
};
Studies& studiesOf(Peer& peer) { return peer.role().state<Studies>(); }

const Rule state([](Peer& peer, const msg::msgc11300&, msg::msgs11300& reply) {
    reply.set_last_refresh_time(static_cast<int>(studiesOf(peer).left()));
});

const Rule study([](Peer& peer, const msg::msgc11301& request) {
    const PlanShopConfig* plan = PlanShopConfig::find(request.id());
    Studies& studies = studiesOf(peer);
    // Only the time already left is limited, so the sum may pass the limit: 35999 seconds left
    // still allow a study of 3600. The plan may be null up to here, so refuse must not return.
    if (!plan || titleOf(peer) < plan->unlock_nobilitytitle || studies.left() >= kMostCooldown) refuse(kWaits);
    studies.set(studies.left() + plan->time);
    msg::msgs11301 reply;
    reply.set_id(request.id());
    reply.set_last_refresh_time(static_cast<int>(studies.left()));
    peer.send(reply);
    giveItems(peer, {{plan->itemId, 1}});
});

const Rule clear([](Peer& peer, const msg::msgc11302&, msg::msgs11302&) {
    Studies& studies = studiesOf(peer);
    // Each begun ten minutes costs 100 diamonds: 600 seconds cost 100, 601 cost 200, and 0 cost
    // nothing.
    refuseIf(spend(peer, {{Item::diamond, (studies.left() + 599) / 600 * 100}}));
    studies.set(0);
});

// From the bag, or bought for that.
const Rule use([](Peer& peer, const msg::msgc11303& request, msg::msgs11303& reply) {
    const PlanShopConfig* plan = PlanShopConfig::find(request.index());
    const int itemId = plan ? plan->itemId : 0;
    const bool isBought = request.gold() > 0;
    const int error = isBought ? spend(peer, {{Item::diamond, request.gold()}})
                               : takeItem(peer, uidOf(peer, itemId), request.item_num());
    if (error != 0) refuse(error);
    countMission(peer, Deed::kPlanUsed, request.index(), request.item_num());
    reply.set_item_id(itemId);
});

}  // namespace
