#include <algorithm>

#include "Items.h"
#include "Missions.h"
#include "Tables.h"
#include "proto/Shop.pb.h"

// Stratagems: studies, which share a cooldown, and their use.

namespace {

constexpr int kWaits = 11305;
constexpr int64_t kMostCooldown = 36000;

struct Studies {
    int64_t end = 0;
    int64_t left() const { return std::max<int64_t>(0, end - now()); }
    void set(int64_t seconds) { end = now() + seconds; }
};
Studies& studiesOf(Peer& peer) { return peer.role().state<Studies>(); }

const Rule<msg::msgc11300> state([](Peer& peer, const msg::msgc11300&) {
    msg::msgs11300 reply;
    reply.set_last_refresh_time(static_cast<int>(studiesOf(peer).left()));
    peer.send(reply);
});

const Rule<msg::msgc11301> study([](Peer& peer, const msg::msgc11301& request) {
    const nlohmann::json plan = rowOf("PlanShopConfig", "id", request.id());
    Studies& studies = studiesOf(peer);
    if (plan.is_null() || studies.left() >= kMostCooldown) return refuse<msg::msgs11301>(peer, kWaits);
    studies.set(studies.left() + plan["time"].get<int64_t>());
    msg::msgs11301 reply;
    reply.set_id(request.id());
    reply.set_last_refresh_time(static_cast<int>(studies.left()));
    peer.send(reply);
    giveItems(peer, {{plan["item_id"], 1}});
});

const Rule<msg::msgc11302> clear([](Peer& peer, const msg::msgc11302&) {
    Studies& studies = studiesOf(peer);
    if (const int error = spend(peer, {{Item::diamond, (studies.left() + 599) / 600 * 100}}))
        return refuse<msg::msgs11302>(peer, error);
    studies.set(0);
    peer.send(msg::msgs11302());
});

// From the bag, or bought for that.
const Rule<msg::msgc11303> use([](Peer& peer, const msg::msgc11303& request) {
    const nlohmann::json plan = rowOf("PlanShopConfig", "id", request.index());
    const int itemId = plan.is_null() ? 0 : plan["item_id"].get<int>();
    const bool isBought = request.gold() > 0;
    const int error = isBought ? spend(peer, {{Item::diamond, request.gold()}})
                               : takeItem(peer, uidOf(peer, itemId), request.item_num());
    if (error != 0) return refuse<msg::msgs11303>(peer, error);
    countMission(peer, Deed::kPlanUsed, request.index(), request.item_num());
    msg::msgs11303 reply;
    reply.set_item_id(itemId);
    reply.set_item_num(request.item_num());
    peer.send(reply);
});

}  // namespace
