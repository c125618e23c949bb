/*
 * Sells goods for diamonds or for a currency of the shop. The merchant and the score shop keep
 * slots and counters in a Shop for each lord. Their requests pass through shopOf, which checks the
 * opening time and adapts the slots to the table, and their purchases through buy. The martial-way
 * shop has no slots: its sales are counted for the whole server, and the count sets the price of
 * the next copy. In all three, payment comes before the counters change and the goods are given,
 * so a refused payment leaves both alone.
 */
#include <algorithm>

#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "platform/Random.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityShopTables.h"
#include "shared/activities/ActivityTypes.h"

// Shops that open at certain times: the western merchant (西域游商), the score shop (积分商店) and the martial-way shop
// (武道商店).

namespace {

using namespace NewActivityType;
constexpr int kSoldOut = 11530, kPriceChanged = 11531;
constexpr int kSilk = 124;  // row of ItemConfig

// The weekday is counted from Sunday as 1, so Tuesday is 3. The opening and closing times are
// clock times, 20:00 and 20:30.
const Activity tuesday({.id = kWestShop1, .window = weekly(3, 2000, 2030), .days = 1});
const Activity thursday({.id = kWestShop2, .window = weekly(5, 2000, 2030), .days = 1});
const Activity sunday({.id = kWestShop3, .window = weekly(1, 2000, 2030), .days = 1});
const Activity score({.id = kScoreShop, .window = byCalendar});

struct Shop {
    // Kept as protocol messages, so that describe can copy them into a reply as they are.
    std::vector<msg::msgactivityshop> slots;
    // Only the merchant raises these two counters. They belong to the whole shop, while each slot
    // counts its own purchases.
    int purchases = 0, refreshes = 0;
    SAVED_AS("Shop", slots, purchases, refreshes);
};

// `row` is a row of the shop's table.
void addSlot(Shop& shop, const ActivityGoods& row) {
    auto& slot = shop.slots.emplace_back();
    // The new slot is already included in the size, so the ids start at 1. They stay unique
    // because stored slots are only appended or cleared all at once.
    slot.set_grid_id(std::ssize(shop.slots));
    slot.set_config_id(row.id);
    slot.set_item_id(row.item_id);
    slot.set_price_type(row.money_type);
}

// Returns the lord's shop, or refuses if it is closed. The tables can have changed since the shop got its goods. If a
// row contains another item now, this item replaces the old one, and the player can buy it as often as any new item.
template <class Table>
Shop& shopOf(Peer& peer, int activityId) {
    if (!isRunning(peer, activityId)) refuse(kConditionNotMet);
    Shop& shop = stateIn<Shop>(peer, activityId);
    for (auto& slot : shop.slots) {
        const auto row = Table::find(slot.config_id());
        // A slot whose row has left the table stays in the list, so that the other slots keep
        // their ids. It can't be bought, because buy looks up the row again.
        if (!row) continue;
        // Must come before the new item is stored, or the difference could no longer be seen.
        if (slot.item_id() != row->item_id) slot.set_cur_buy_times(0);
        slot.set_item_id(row->item_id);
        slot.set_price_type(row->money_type);
    }
    return shop;
}

// Returns the currency and the price that the player has paid.
template <class Table>
std::pair<int, int64_t> buy(Peer& peer, Shop& shop, int place, int money) {
    auto* slot = findIn(shop.slots, place, &msg::msgactivityshop::grid_id);
    // An unknown place gives no slot and therefore no row, and is refused together with goods
    // above the lord's level.
    const auto row = slot ? Table::find(slot->config_id()) : nullptr;
    if (!row || attrOf(peer, PlayerAttr::level) < row->min_lv) refuse(kConditionNotMet);
    const int bought = static_cast<int>(slot->cur_buy_times());
    // A limit of 0 means that the row can be bought without limit.
    if (row->num > 0 && bought >= row->num) refuse(kSoldOut);
    // The price step is looked up with the number of earlier purchases from this slot, so the
    // first purchase uses 0. Goods that don't cost diamonds cost the currency that the caller
    // passes.
    const std::pair<int, int64_t> price{row->money_type == 1 ? Item::diamond : money,
                                        mustExist(stepOf(row->price, bought))};
    refuseIf(spend(peer, {price}));
    countMission(peer, ProgressType::kShopping);
    slot->set_cur_buy_times(bought + 1);
    giveItems(peer, {{row->item_id, row->item_num}});
    return price;
}

template <class Reply>
void describe(const Shop& shop, int activityId, Reply& reply) {
    reply.set_activity_id(activityId);
    for (const auto& slot : shop.slots) *reply.add_shop_item_list() = slot;
    // Decided at compile time, so that the template also accepts replies without these counters. A
    // reply that has the first setter must have the second one, too.
    if constexpr (requires { reply.set_refresh_times(0); }) {
        reply.set_refresh_times(shop.refreshes);
        reply.set_total_buy_times(shop.purchases);
    }
}

// ---------------------------------------------------------------- the western merchant

constexpr int kMaxPurchases = 10;

// Draws up to eight different rows. Each drawn row leaves the list of candidates, so a table of
// five rows fills five slots. Clearing the old slots also drops their purchase counts, but
// shop.purchases remains and still limits the total.
void bringGoods(Shop& shop) {
    constexpr size_t kPlaces = 8;
    std::vector<const ActivityGoods*> goods;
    for (const ActivityGoods& row : WestShopConfig::rows()) goods.push_back(&row);
    shop.slots.clear();
    while (shop.slots.size() < kPlaces && !goods.empty()) {
        const auto next = goods.begin() + randomBetween(0, static_cast<int>(goods.size()) - 1);
        addSlot(shop, **next);
        goods.erase(next);
    }
}

Shop& merchantOf(Peer& peer, int activityId) {
    // The id comes from the client. The check relies on consecutive ids for the three merchant
    // activities, and keeps a request from opening a Shop under the id of another activity.
    if (activityId < kWestShop1 || activityId > kWestShop3) refuse(kConditionNotMet);
    Shop& shop = shopOf<WestShopConfig>(peer, activityId);
    // The goods are drawn at the first request. Later ones find the stored slots.
    if (shop.slots.empty()) bringGoods(shop);
    return shop;
}

const Rule merchant([](Peer& peer, const msg::msgc12027& request, msg::msgs12027& reply) {
    describe(merchantOf(peer, request.activity_id()), request.activity_id(), reply);
    reply.set_max_buy_times(kMaxPurchases);
});

const Rule buyFromMerchant([](Peer& peer, const msg::msgc12028& request, msg::msgs12028& reply) {
    Shop& shop = merchantOf(peer, request.activity_id());
    if (shop.purchases >= kMaxPurchases) refuse(kSoldOut);
    const auto [item, count] = buy<WestShopConfig>(peer, shop, request.grid_id(), kSilk);
    // Counted only here, because buy doesn't return if it refuses.
    reply.set_total_buy_times(++shop.purchases);
    // Tells the client what was spent. If it wasn't diamonds it was silk, the currency passed to
    // buy.
    if (item == Item::diamond)
        reply.set_gold(static_cast<int>(count));
    else
        reply.set_item_num(static_cast<int>(count));
});

const Rule otherGoods([](Peer& peer, const msg::msgc12035& request, msg::msgs12035& reply) {
    Shop& shop = merchantOf(peer, request.activity_id());
    // Without this, a lord who has no purchases left could pay for goods that he can't buy.
    if (shop.purchases >= kMaxPurchases) refuse(kSoldOut);
    // The price depends on the number of earlier refreshes, so the counter must rise after the
    // lookup.
    refuseIf(spend(peer, {{Item::diamond, mustExist(stepOf(WestShopRefreshConfig::rows(), shop.refreshes)).price}}));
    ++shop.refreshes;
    bringGoods(shop);
    describe(shop, request.activity_id(), reply);
});

// ---------------------------------------------------------------- the score shop

Shop& scoreShopOf(Peer& peer, int activityId) {
    if (activityId != kScoreShop) refuse(kConditionNotMet);
    Shop& shop = shopOf<ScoreShopConfig>(peer, activityId);
    for (const ActivityGoods& row : ScoreShopConfig::rows()) {
        // Rows that were added to the table later are appended. The existing slots keep their ids
        // and their counts.
        if (!findIn(shop.slots, row.id, &msg::msgactivityshop::config_id)) addSlot(shop, row);
    }
    return shop;
}
// False for goods that the table lacks, and for the tickets of the wheel (珍宝转盘) while the wheel is closed. The shop
// stays open for two weeks longer.
bool isOnSale(Peer& peer, const msg::msgactivityshop& slot) {
    return ScoreShopConfig::find(slot.config_id()) &&
           (slot.item_id() != argOf("activity_46_item_id") || isRunning(peer, kLuckyRoulette));
}
const Rule scoreGoods([](Peer& peer, const msg::msgc12036& request, msg::msgs12036& reply) {
    // A copy, because the goods that aren't on sale are removed only from the reply. Erasing them
    // from the stored shop would lose their purchase counts and let addSlot give the same id
    // twice.
    Shop shop = scoreShopOf(peer, request.activity_id());
    std::erase_if(shop.slots, [&peer](const auto& slot) { return !isOnSale(peer, slot); });
    describe(shop, request.activity_id(), reply);
});
const Rule buyForScore([](Peer& peer, const msg::msgc12037& request, msg::msgs12037&) {
    Shop& shop = scoreShopOf(peer, request.activity_id());
    const auto* slot = findIn(shop.slots, request.grid_id(), &msg::msgactivityshop::grid_id);
    // Checked again here, since a client can ask for a slot that it wasn't shown. An unknown slot
    // is left to buy, which refuses it.
    if (slot && !isOnSale(peer, *slot)) refuse(kSoldOut);
    buy<ScoreShopConfig>(peer, shop, request.grid_id(), kScoreShopCostItemId);
});

// ---------------------------------------------------------------- the martial-way shop

const Activity wednesday({.id = kWuDaoShop1, .window = weekly(4, 2030, 2330), .days = 1});
const Activity friday({.id = kWuDaoShop1 + 1, .window = weekly(6, 2030, 2330), .days = 1});
const Activity saturday({.id = kWuDaoShop1 + 2, .window = weekly(7, 2030, 2330), .days = 1});
const Activity lastEvening({.id = kWuDaoShop4, .window = weekly(1, 2030, 2330), .days = 1});

// How often each row of BudoShopConfig was sold to all players today. The price depends on this number.
struct BooksSold {
    std::map<int, int> counts;
    SAVED_AS("BooksSold", counts);
};
// The counts belong to one server day, so the prices return to their first step on the next. The
// reference lets buyBook raise a count in place.
std::map<int, int>& booksSold() { return World::instance().states.get<Daily<BooksSold>>().in(serverDayNow()).counts; }

BudoShopConfig::Step stepNow(const BudoShopConfig& row) {
    // Looks for the step of the next copy. If 20 were sold, the number is 21: a step from 1 to 20
    // no longer holds, but one from 21 to 50 does. A negative `last` leaves the step open at the
    // end.
    const int next = booksSold()[row.id] + 1;
    const auto holds = [next](const auto& step) { return next >= step.first && (step.last < 0 || next <= step.last); };
    const auto step = std::ranges::find_if(row.num_price, holds);
    return step == row.num_price.end() ? BudoShopConfig::Step() : *step;
}
// The division comes first and drops the remainder: a price of 105 with discount 8 gives 10 * 8 =
// 80, not 84. The list and the purchase both use this function, so their prices agree.
int priceOf(const BudoShopConfig::Step& step) { return step.price / 10 * step.discount; }

void checkBooks(Peer& peer, int activityId) {
    // Relies on consecutive ids for the four evenings.
    if (activityId < kWuDaoShop1 || activityId > kWuDaoShop4 || !isRunning(peer, activityId)) refuse(kConditionNotMet);
}

const Rule books([](Peer& peer, const msg::msgc12033& request, msg::msgs12033& reply) {
    checkBooks(peer, request.activity_id());
    for (const BudoShopConfig& row : BudoShopConfig::rows()) {
        const BudoShopConfig::Step step = stepNow(row);
        auto& goods = *reply.add_item_list();
        goods.set_grid_id(reply.item_list_size());
        goods.set_config_id(row.id);
        goods.set_price_type(step.item);
        goods.set_price_num(priceOf(step));
        goods.set_item_id(row.item);
        goods.set_item_num(1);
        goods.set_discount(step.discount);
        goods.set_buy_role_num(booksSold()[row.id]);
    }
});

const Rule buyBook([](Peer& peer, const msg::msgc12034& request) {
    const auto row = BudoShopConfig::find(request.config_id());
    checkBooks(peer, request.activity_id());
    if (!row) refuse(kConditionNotMet);
    const BudoShopConfig::Step step = stepNow(*row);
    // Another player's purchase can move the price to the next step after this lord has seen the
    // list. He pays only if the currency and the price that he saw still hold.
    if (request.price_type() != step.item || request.price_num() != priceOf(step)) refuse(kPriceChanged);
    refuseIf(spend(peer, {{step.item, priceOf(step)}}));
    countMission(peer, ProgressType::kShopping);
    ++booksSold()[row->id];
    msg::msgs12034 reply;
    // Computed after the count has risen, so the reply already carries the price of the following
    // copy.
    const BudoShopConfig::Step next = stepNow(*row);
    reply.set_activity_id(request.activity_id());
    reply.set_config_id(row->id);
    reply.set_price_type(next.item);
    reply.set_price_num(priceOf(next));
    peer.send(reply);
    giveItems(peer, {{row->item, 1}});
});

}  // namespace
