/*
 * Runs the two shops whose goods the server picks place by place. Replies fill the slots of
 * ActivityShop, getGoods joins a slot with its table row into what a view shows, and requestBuy
 * checks those goods before it asks the player and sends the request of the subclass. The server's
 * answer ends in onBought, which counts the purchase and shows the reward. The subclasses supply
 * the messages, the table and the currency, and the western merchant adds a limit for all
 * purchases together and paid refreshes.
 */
#include "Merchants/ActivityShop.h"

#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/BuyGoods.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/type.pb.h"
#include "shared/items/ItemIds.h"

REGISTER_TABLE(WestShopConfig);
REGISTER_TABLE(WestShopRefreshConfig);
REGISTER_TABLE(ScoreShopConfig);
// ActivityWuDaoShop looks up its skill books in this table.
REGISTER_TABLE(BudoShopConfig);

namespace {
using namespace NewActivityType;
// Each of the three ids is a visit of its own; getCurrent chooses among them.
const TimedActivity<ActivityWestShop> merchants({kWestShop1, kWestShop2, kWestShop3});
const TimedActivity<ActivityScoreShop> scoreShop({kScoreShop});
}  // namespace

// ---------------------------------------------------------------- common code

void ActivityShop::updateSlot(const msg::msgactivityshop& entry) {
    // The slot is created on first use and overwritten later; places that a reply doesn't list
    // keep their goods unless clearSlots has run before.
    Slot& slot = m_slots[Number::toCount(entry.grid_id())];
    slot.row = findGoods(Number::toCount(entry.config_id()));
    // What the server sends for this place goes before the table row, which only fills the gaps.
    // Without either, the value is 0.
    slot.itemId = entry.has_item_id() ? Number::toCount(entry.item_id()) : slot.row ? slot.row->item_id : 0;
    slot.priceType = entry.has_price_type() ? Number::toCount(entry.price_type()) : slot.row ? slot.row->money_type : 0;
    slot.buyTimes = Number::toCount(entry.cur_buy_times());
}

std::vector<int> ActivityShop::getPlaces() const {
    std::vector<int> places;
    for (const auto& [place, slot] : m_slots) places.push_back(place);
    return places;
}

ShopGoods ActivityShop::getGoods(int place) const {
    constexpr int kDiamonds = 1;
    const Slot* slot = findIn(m_slots, place);
    // A place that is unknown, or whose goods aren't in the table, gives empty goods instead of an
    // error.
    if (!slot || !slot->row) return {};
    const ActivityGoods& row = *slot->row;
    // Below the needed level the goods carry only the condition, without item or price.
    if (GamePlayer::instance().getLevel() < row.min_lv)
        return {.condition = Serialize::format("Activity_openLevel", row.min_lv)};
    // buyTimes counts the purchases already made, so it selects the price of the next one: at 0 it
    // is the first price. If there is no price, 0 is shown.
    const int* price = stepOf(row.price, slot->buyTimes);
    return {.item = {slot->itemId, row.item_num},
            .name = ItemUtil::getName(slot->itemId),
            .buyTime = slot->buyTimes,
            .maxBuyTime = row.num,
            .price = {slot->priceType == kDiamonds ? ItemId::kDiamond : getMoney(), price ? *price : 0}};
}

void ActivityShop::requestBuy(int place) {
    const ShopGoods goods = getGoods(place);
    if (goods.isLocked()) return;
    // The limit of these goods and the limit of the whole shop lead to the same tip.
    if (goods.isSoldOut() || !canBuy()) return g_scene->showTipByKey("ActivityShop_soldOut");
    if (!canPay({goods.price})) return;
    // The activity can end while the question is open.
    const auto shop = [id = getId()] { return NewActivityManager::instance().getActivity<ActivityShop>(id); };
    // The goods are captured as a copy, so that the last callback can compare what the place holds
    // by then with what the player was asked about.
    buyGoods(
        goods.item.id, goods.price, [shop, place] { shop()->onBuyActShopItemRequest(place); },
        [shop, place, goods] { return shop() && shop()->canBuy() && shop()->getGoods(place).continues(goods); });
}

void ActivityShop::onBought(int place) {
    // The goods are read before the count rises, because buyTimes decides about the price and
    // about whether they are sold out.
    const ShopGoods goods = getGoods(place);
    if (Slot* slot = findIn(m_slots, place); slot && !goods.isSoldOut()) ++slot->buyTimes;
    if (!goods.isLocked()) g_scene->showReward({goods.item});
    changed();
}

// ---------------------------------------------------------------- western merchant

ActivityWestShop::ActivityWestShop(int id) : ActivityShop(id) {
    listenReply<msg::msgs12027>([this](const msg::msgs12027& reply) {
        if (reply.activity_id() != getId()) return;
        // The limit stays as it was if the reply leaves it out; before the first reply it is 10.
        if (reply.has_max_buy_times()) m_maxPurchases = Number::toCount(reply.max_buy_times());
        m_purchases = Number::toCount(reply.total_buy_times());
        m_refreshes = Number::toCount(reply.refresh_times());
        updateSlots(reply.shop_item_list());
        changed();
    });
    listenReply<msg::msgs12035>([this](const msg::msgs12035& reply) {
        if (reply.activity_id() != getId()) return;
        // A refresh brings the new goods together with both counters, so the next refresh cost and
        // the purchases left are up to date before the views hear of it.
        m_purchases = Number::toCount(reply.total_buy_times());
        m_refreshes = Number::toCount(reply.refresh_times());
        updateSlots(reply.shop_item_list());
        changed();
    });
    listenReply<msg::msgs12028>([this](const msg::msgs12028& reply) {
        if (reply.activity_id() != getId()) return;
        if (reply.gold() <= 0 && reply.item_num() <= 0) g_scene->showTipByKey("WestShop_gift");
        // This total counts across all places, while onBought counts for the one place. It has to
        // rise first, because onBought reports the change to the views.
        ++m_purchases;
        onBought(Number::toCount(reply.grid_id()));
    });
}

ActivityWestShop* ActivityWestShop::getCurrent() {
    using enum NewActivityState;
    // The state is the outer loop, so it outweighs the order of the ids: if the first visit has
    // ended and the third is running, the third is returned. Among visits in the same state, the
    // first id wins.
    for (const NewActivityState state : {kUpdating, kNotStart, kEnded, kNotOpen}) {
        for (const int id : {kWestShop1, kWestShop2, kWestShop3}) {
            auto* shop = NewActivityManager::instance().getActivity<ActivityWestShop>(id);
            if (shop && shop->isLevelOpen() && shop->getState() == state) return shop;
        }
    }
    return nullptr;
}

// When the server lists the visit of the next week, today's visit is over. A visit that has ended on an earlier day
// counts like a visit on another day.
NewActivityState ActivityWestShop::getState() const {
    constexpr int kWeek = 7;
    // Whole days count here, not hours: a visit that starts later today gives 0 and can be
    // kNotStart, one in 3 days gives kNotOpen, and one in 7 days gives kEnded.
    const int64_t daysAhead = serverDay(getStartTime()) - serverDay(serverTime());
    if (daysAhead <= 0) {
        const NewActivityState state = getStateForLevel();
        // A visit that ended today keeps kEnded until the day changes.
        const bool isOld = state == NewActivityState::kEnded && !isSameDay(getEndTime(), serverTime());
        return isOld ? NewActivityState::kNotOpen : state;
    }
    return daysAhead == kWeek ? NewActivityState::kEnded : NewActivityState::kNotOpen;
}

int ActivityWestShop::getMoney() const {
    constexpr int kSilk = 124;  // row of ItemConfig
    return kSilk;
}

int ActivityWestShop::getRefreshCost() const {
    // The number of refreshes so far selects the row for the next one; without a row the cost is
    // 0.
    const auto* row = stepOf(WestShopRefreshConfig::rows(), m_refreshes);
    return row ? row->price : 0;
}

// With a limit of 10 and 3 purchases, 7 are left. The result doesn't go below 0, even if the
// server sends a limit under the number already bought.
int ActivityWestShop::getLeftTotalBuyTime() const { return std::max(0, m_maxPurchases - m_purchases); }

void ActivityWestShop::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12027>(ownId()); }
void ActivityWestShop::onRefreshWestShopRequest() { Socket::instance().sendAndLock<msg::msgc12035>(ownId()); }
void ActivityWestShop::onBuyActShopItemRequest(int place) {
    Socket::instance().sendAndLock<msg::msgc12028>([&](auto& request) {
        request.set_activity_id(getId());
        request.set_grid_id(place);
    });
}

// ---------------------------------------------------------------- score shop

ActivityScoreShop::ActivityScoreShop(int id) : ActivityShop(id) {
    listenReply<msg::msgs12036>([this](const msg::msgs12036& reply) {
        if (reply.activity_id() != getId()) return;
        clearSlots();  // the server can leave out goods that it has listed before
        updateSlots(reply.shop_item_list());
        changed();
    });
    listenReply<msg::msgs12037>([this](const msg::msgs12037& reply) {
        // This shop has no total of its own, so only the limits of the single goods apply.
        if (reply.activity_id() == getId()) onBought(Number::toCount(reply.grid_id()));
    });
}

void ActivityScoreShop::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12036>(ownId()); }
void ActivityScoreShop::onBuyActShopItemRequest(int place) {
    Socket::instance().sendAndLock<msg::msgc12037>([&](auto& request) {
        request.set_activity_id(getId());
        request.set_grid_id(place);
    });
}
