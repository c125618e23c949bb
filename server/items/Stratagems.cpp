/*
 * Handles the client's requests about stratagems, with one rule for each message. Studying checks
 * the lord's title, extends the cooldown and hands out one item, and clearing sells the rest of
 * that cooldown for diamonds. Using a stratagem takes the payment first and only then applies the
 * effect, either to the realm or directly as food or silver. The cooldown is stored as an end
 * time, so the seconds left follow from the clock.
 */
#include <algorithm>

#include "Tables.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "lord/Lord.h"
#include "proto/Shop.pb.h"
#include "shared/items/PlanTables.h"
#include "war/OwnRealm.h"

// Stratagems (计策): studying them and using them. All studies share one cooldown.

namespace {

constexpr int64_t kMaxCooldown = 36000;

struct Studies {
    int64_t end = 0;
    int64_t left() const { return std::max<int64_t>(0, end - now()); }
    void set(int64_t seconds) { end = now() + seconds; }
    SAVED_AS("Studies", end);
};
Studies& studiesOf(Peer& peer) { return peer.role().state<Studies>(); }

const Rule state([](Peer& peer, const msg::msgc11300&, msg::msgs11300& reply) {
    reply.set_last_refresh_time(static_cast<int>(studiesOf(peer).left()));
});

const Rule study([](Peer& peer, const msg::msgc11301& request) {
    const auto plan = PlanShopConfig::find(request.id());
    Studies& studies = studiesOf(peer);
    if (!plan || titleOf(peer) < plan->unlock_nobilitytitle) refuse(kConditionNotMet);
    // The limit is tested before the new time is added, so the cooldown may end up above it: with
    // 35999 seconds left, a study of 3600 seconds is accepted and leaves 39599.
    if (studies.left() >= kMaxCooldown) refuse(kPlanRests);
    studies.set(studies.left() + plan->time);
    msg::msgs11301 reply;
    reply.set_id(request.id());
    reply.set_last_refresh_time(static_cast<int>(studies.left()));
    peer.send(reply);
    giveItems(peer, {{plan->itemId, 1}});
});

const Rule clear([](Peer& peer, const msg::msgc11302&, msg::msgs11302&) {
    Studies& studies = studiesOf(peer);
    // Each started ten minutes costs 100 diamonds: 601 seconds give 1200 / 600 = 2 and cost 200,
    // and no time left costs nothing.
    refuseIf(spend(peer, {{Item::diamond, (studies.left() + 599) / 600 * 100}}));
    studies.set(0);
});

// Uses a stratagem from the bag, or one that the player buys for this use. If the player is on no world map, the server
// refuses all stratagems except those for food and silver.
const Rule use([](Peer& peer, const msg::msgc11303& request, msg::msgs11303& reply) {
    const auto plan = PlanShopConfig::find(request.index());
    const auto type = static_cast<JiCeType>(request.index());
    const int itemId = plan ? plan->itemId : 0;
    const int64_t target = request.arg_list().empty() ? 0 : request.arg_list(0);
    Realm* realm = realmOf(peer);
    if (realm)
        realm->checkPlan(selfOf(peer), type, target);
    else if (type > JiCeType::kWuGuFengDeng)
        refuse(kNoRealm);
    if (!plan || request.item_num() < 1) refuse(kConditionNotMet);
    // The price comes from the table; the gold field of the request only chooses between paying
    // diamonds and using up items.
    const int64_t price = int64_t{plan->gold} * request.item_num();
    if (request.gold() > 0 && price < 1) refuse(kConditionNotMet);  // the stratagem can't be bought
    refuseIf(request.gold() > 0 ? spend(peer, {{Item::diamond, price}})
                                : takeItem(peer, uidOf(peer, itemId), request.item_num()));
    if (realm) {
        realm->usePlan(selfOf(peer), type, request.item_num(), target);
        realm->sendChanges();
    } else {
        giveItems(peer,
                  {{type == JiCeType::kWuGuFengDeng ? kFood : kSilver, int64_t{plan->value} * request.item_num()}});
    }
    countMission(peer, ProgressType::kPlanUsed, request.index(), request.item_num());
    reply.set_item_id(itemId);
});

const Rule endPause([](Peer& peer, const msg::msgc11304& request, msg::msgs11304&) {
    RealmPlayer& self = selfOf(peer);
    const auto type = static_cast<JiCeType>(request.index());
    if (!PlanShopConfig::find(request.index())) refuse(kConditionNotMet);
    // Each started two minutes of the pause costs 100 diamonds: 121 seconds give 240 / 120 = 2, so
    // 200.
    refuseIf(spend(peer, {{Item::diamond, (Realm::planPause(self, type) + 119) / 120 * 100}}));
    Realm::endPlanPause(self, type);
});

}  // namespace
