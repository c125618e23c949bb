/*
 * Fills a player's shop slots with random goods, sells them and replaces them on request. The
 * handlers reach the day's slots through altarOf, which first fills slots that are open but empty,
 * so even a mere look can add goods. What the client was last told is kept apart from the goods,
 * and the news rule compares the two to decide whether to send them again.
 */
#include <algorithm>
#include <vector>

#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "platform/Random.h"
#include "proto/Building.pb.h"
#include "shared/territory/TerrAltarConfig.h"

// The altar (祭坛) is a shop. Its goods change every day and with each refresh. The number of its slots depends on the
// highest tier that the lord ever had.

namespace {

constexpr int kChanged = 11520;

struct Altar {
    std::vector<msg::msgjitanbuilding> slots;
    int refreshes = 0;
    SAVED_AS("Altar", slots, refreshes);
};

// Puts goods into the slots that are open and empty.
void bringGoods(Peer& peer, Altar& altar) {
    // Goods that already lie in a slot are left out, and each chosen one is erased below, so no
    // two slots offer the same goods.
    std::vector<int> goods;
    for (const auto& row : TerrAltarShopConfig::rows()) {
        if (!findIn(altar.slots, row.id, &msg::msgjitanbuilding::award_id)) goods.push_back(row.id);
    }
    for (const auto& row : TerrAltarShopSlotConfig::rows()) {
        if (row.need_rank > tierOf(peer).highest || goods.empty() ||
            findIn(altar.slots, row.id, &msg::msgjitanbuilding::index))
            continue;
        // With 4 goods left, the index is drawn from 0 to 3. The check for empty goods above keeps
        // this range valid.
        const auto chosen = goods.begin() + randomBetween(0, static_cast<int>(goods.size()) - 1);
        msg::msgjitanbuilding slot;
        slot.set_index(row.id);
        slot.set_award_id(*chosen);
        slot.set_max_level(1);
        altar.slots.push_back(slot);
        goods.erase(chosen);
    }
}

// Can add slots, which invalidates iterators and references to the elements of an earlier result.
Altar& altarOf(Peer& peer) {
    Altar& altar = peer.role().today<Altar>();
    bringGoods(peer, altar);
    return altar;
}

template <class Reply>
void describe(const Altar& altar, Reply& reply) {
    for (const auto& slot : altar.slots) *reply.add_queue_list() = slot;
    if constexpr (requires { reply.set_refresh_tieme(0); }) reply.set_refresh_tieme(altar.refreshes);
}

// A day of 0 means that the goods haven't been sent yet; until then, the news rule stays silent.
struct LastTold {
    int64_t day = 0;
    size_t slots = 0;
};

void tell(Peer& peer) {
    const Altar& altar = altarOf(peer);
    peer.role().state<LastTold>() = {serverDayNow(), altar.slots.size()};
    msg::msgs11519 goods;
    describe(altar, goods);
    peer.send(goods);
}

// Sends the goods again when a new day has begun, or when a higher tier has opened another slot.
const RoleRule news(nullptr, [](Peer& peer) {
    const LastTold& last = peer.role().state<LastTold>();
    if (last.day != 0 && (last.day != serverDayNow() || last.slots != altarOf(peer).slots.size())) tell(peer);
});

const Rule asked([](Peer& peer, const msg::msgc11519&) { tell(peer); });

const Rule buy([](Peer& peer, const msg::msgc11520& request) {
    auto& slots = altarOf(peer).slots;
    const auto slot = std::ranges::find(slots, request.trench_id(), &msg::msgjitanbuilding::index);
    // The client names both slot and goods, so an order based on goods that have since been
    // replaced is refused.
    if (slot == slots.end() || slot->award_id() != request.prop_id()) refuse(kChanged);
    const TerrAltarShopConfig& row = *TerrAltarShopConfig::find(request.prop_id());
    const int bought = slot->buy_times();
    if (row.buy_num > 0 && bought >= row.buy_num) refuse(kChanged);
    // The price depends on the earlier purchases from this slot: the third one is looked up with
    // 2. A price_type of 1 is paid with item 101.
    refuseIf(spend(peer, {{100 + row.price_type, mustExist(stepOf(row.prop_price1, bought))}}));
    slot->set_buy_times(bought + 1);
    giveItems(peer, {{request.prop_id(), row.item_num}});
    msg::msgs11520 reply;
    describe(altarOf(peer), reply);
    peer.send(reply);
    countMission(peer, ProgressType::kAltarTrade);
    countMission(peer, ProgressType::kShopping);
});

const Rule refresh([](Peer& peer, const msg::msgc11522&, msg::msgs11522& reply) {
    Altar& altar = altarOf(peer);
    if (altar.refreshes >= privilegeOf(peer, Privilege::kAltarRefreshTimes)) refuse(kNoRefreshes);
    ++altar.refreshes;
    // bringGoods fills only empty slots, so the old ones must go first. Their purchase counts go
    // with them, and the same goods can be drawn again.
    altar.slots.clear();
    bringGoods(peer, altar);
    describe(altar, reply);
});

}  // namespace
