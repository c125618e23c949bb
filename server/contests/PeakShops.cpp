/*
 * Runs two shops whose sales both go through sellForContest. The first keeps its offers, refresh
 * count and purchases in the player's state, and its handlers reach them through peakShopOf, which
 * replaces outdated offers before anything reads them. No timer is involved: the change at 22:00
 * happens when the player next sends one of these requests. The second shop stores only purchases
 * and lists its offers straight from the table.
 */
#include <algorithm>
#include <vector>

#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "contests/PeakArena.h"
#include "items/Items.h"
#include "items/Purchases.h"
#include "platform/Random.h"
#include "proto/SuperCompete.pb.h"
#include "shared/contests/PeakContestTables.h"

// The two shops of the peak arena (巅峰竞技). The first changes its offers at 22:00 and when the player pays for it.
// The offers of the second never change. To buy one of them, the lord must have reached a certain rank.

namespace {

using namespace ShopError;

struct PeakShop {
    int64_t evening = 0;
    int refreshes = 0;
    std::vector<msg::msgsupercompeteshop> slots;
    Purchases bought;
    SAVED_AS("PeakShop", evening, refreshes, slots, bought);
};
struct PeakHonor {
    Purchases bought;
    SAVED_AS("PeakHonor", bought);
};

// Gives each table row a random number and sorts by it, so the first six rows are a draw without
// repeats. A shorter table fills fewer slots. The purchases are cleared too, so that counts from
// the old offers don't carry over.
void drawGoods(PeakShop& shop) {
    constexpr size_t kSlots = 6;
    std::vector<std::pair<double, int>> lots;
    for (const auto& row : TopArenaCommonShopConfig::rows())
        lots.emplace_back(std::uniform_real_distribution<>()(randomSource()), row.id);
    std::ranges::sort(lots);
    shop.slots.clear();
    shop.bought.clear();
    for (size_t i = 0; i < std::min(kSlots, lots.size()); ++i) {
        msg::msgsupercompeteshop& slot = shop.slots.emplace_back();
        slot.set_trench(static_cast<int>(i) + 1);
        slot.set_config_id(lots[i].second);
    }
}

PeakShop& peakShopOf(Peer& peer) {
    constexpr int64_t kFromTenToMidnight = 2 * 3600;
    PeakShop& shop = peer.role().state<PeakShop>();
    // The two added hours move the change of day to 22:00: 21:59 counts as 23:59 of the same day,
    // 22:00 as 0:00 of the next.
    const int64_t evening = serverDay(now() + kFromTenToMidnight);
    if (std::exchange(shop.evening, evening) != evening) {
        shop.refreshes = 0;
        drawGoods(shop);
    }
    return shop;
}

void describe(const PeakShop& shop, auto& reply) {
    // A copy, so the purchase count goes into the reply and not into the saved slot.
    for (msg::msgsupercompeteshop slot : shop.slots) {
        if (const auto row = TopArenaCommonShopConfig::find(slot.config_id()))
            slot.set_buy_times(valueIn(shop.bought, keyOf(*row)));
        *reply.add_queue_list() = slot;
    }
    reply.set_refresh_times(shop.refreshes);
}

const Rule peakShop([](Peer& peer, const msg::msgc13208&, msg::msgs13208& reply) {
    describe(peakShopOf(peer), reply);
});
const Rule sellPeak([](Peer& peer, const msg::msgc13209& request, msg::msgs13209& reply) {
    PeakShop& shop = peakShopOf(peer);
    const auto* slot = findIn(shop.slots, request.trench(), &msg::msgsupercompeteshop::trench);
    // The slot number alone isn't enough: if the offers changed after the client loaded them, the
    // slot can hold other goods.
    if (!slot || slot->config_id() != request.config_id()) refuse(kOtherGoods);
    const TopArenaCommonShopConfig& row = *TopArenaCommonShopConfig::find(slot->config_id());
    sellForContest(peer, row, shop.bought);
    describe(shop, reply);
});
const Rule refreshPeak([](Peer& peer, const msg::msgc13210&, msg::msgs13210& reply) {
    PeakShop& shop = peakShopOf(peer);
    const auto& prices = CommonShopRenovateConfig::rows();
    if (shop.refreshes >= static_cast<int>(prices.size())) refuse(kNoRefreshes);
    // The refreshes already made select the price: the first uses row 0, and with three rows the
    // fourth is refused.
    const auto& price = prices[static_cast<size_t>(shop.refreshes)];
    refuseIf(spend(peer, {{price.price_id, price.cost}}));
    ++shop.refreshes;
    drawGoods(shop);
    describe(shop, reply);
});

void describeHonor(Peer& peer, auto& reply) {
    for (const auto& row : TopArenaFirstShopConfig::rows()) {
        auto& slot = *reply.add_queue_list();
        slot.set_trench(row.id);
        slot.set_buy_times(valueIn(peer.role().state<PeakHonor>().bought, keyOf(row)));
    }
}
const Rule peakHonor([](Peer& peer, const msg::msgc13206&, msg::msgs13206& reply) { describeHonor(peer, reply); });
const Rule sellHonor([](Peer& peer, const msg::msgc13207& request, msg::msgs13207& reply) {
    const auto row = TopArenaFirstShopConfig::find(request.trench());
    if (!row || row->item_id != request.item_id()) refuse(kOtherGoods);
    const int best = bestPeakPlace(peer);
    // Lower places are better, so 0 (no place yet) needs its own test or it would pass. With a
    // need of 10, place 10 may buy and place 11 may not.
    if (best == 0 || best > row->need) refuse(kNotYet);
    sellForContest(peer, *row, peer.role().state<PeakHonor>().bought);
    describeHonor(peer, reply);
});

}  // namespace
