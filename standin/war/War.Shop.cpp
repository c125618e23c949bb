/*
 * Sells goods in periods that follow the war's clock. Purchases, points and rewards taken belong
 * to one period, whose number is kept in m_shopPeriod. That is why each request calls renewShop
 * first, which empties them once another period has opened. Both kinds of purchase run through buy
 * and differ only in their table and their counts; what is bought goes through giveGoods, as do
 * the rewards for points.
 */
#include <algorithm>
#include <optional>

#include "Tables.h"
#include "items/Pool.h"
#include "war/War.h"

// The barracks shop.

namespace {

// Goods that go to the war's stores.
std::optional<LegionMapResType> storeFor(int itemId) {
    constexpr int kWarFood = 249, kWarCoins = 250, kWarOre = 251;
    switch (itemId) {
        case kWarFood: return LegionMapResType::kFood;
        case kWarCoins: return LegionMapResType::kCopper;
        case kWarOre: return LegionMapResType::kOre;
        default: return std::nullopt;
    }
}
constexpr int kShopPause = 120;  // it closes before its next goods come

}  // namespace

// The one whose goods are sold now, or null while it is closed.
const LegionWarShopTypeConfig* War::shopPeriod() const {
    const int64_t past = now() - startTime();
    const LegionWarShopTypeConfig* current = nullptr;
    for (const LegionWarShopTypeConfig& row : LegionWarShopTypeConfig::rows()) {
        if (row.type != m_room.type || row.map_level != m_room.map_level) continue;
        const int64_t begin = row.start_time;
        if (past >= begin && past < begin + row.continued_time) current = &row;
        // The pause wins over a period still running. With periods that begin at 0 and 600 and
        // last 600 seconds each, the shop is open until 479, closed from 480 to 599 and open again
        // from 600.
        if (past < begin && past >= begin - kShopPause) return nullptr;
    }
    return current;
}

int64_t War::shopOverTime() const {
    // Gives the next moment at which the shop closes or opens, or 0 after the last period. With
    // periods at 0 and 600 of 600 seconds each, that is 480 at second 100, 600 at second 500 and
    // 1200 at second 700, each added to the start. The first row that fits decides, so the rows
    // must be in order of their start.
    const int64_t past = now() - startTime();
    int64_t end = 0;
    for (const LegionWarShopTypeConfig& row : LegionWarShopTypeConfig::rows()) {
        if (row.type != m_room.type || row.map_level != m_room.map_level) continue;
        const int64_t begin = row.start_time;
        if (past < begin - kShopPause) return startTime() + begin - kShopPause;
        if (past < begin) return startTime() + begin;
        end = begin + row.continued_time;
    }
    return past < end ? startTime() + end : 0;
}

void War::addSlots(google::protobuf::RepeatedPtrField<msg::msgkingwarshopsoltinfo>& list,
                   const std::map<int, int>& bought) const {
    for (const auto& [solt, num] : bought) {
        list.Add()->set_solt(solt);
        list.rbegin()->set_num(num);
    }
}

void War::addScoreRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list) const {
    for (const LegionWarShopJifenConfig& row : LegionWarShopJifenConfig::rows()) {
        if (row.share_shop_num != m_shopPeriod) continue;
        list.Add()->set_id(row.id);
        list.rbegin()->set_is_get(m_scoreRewards.contains(row.id));
    }
}

// New goods, new limits and new points.
void War::renewShop() {
    const LegionWarShopTypeConfig* period = shopPeriod();
    // While the shop is closed nothing is emptied, so the counts of the last period can still be
    // shown during the pause.
    if (!period || period->share_shop_num == m_shopPeriod) return;
    m_shopPeriod = period->share_shop_num;
    m_personalBought.clear();
    m_shareBought.clear();
    m_scoreRewards.clear();
    m_shopPoints = 0;
}

void War::showShop(const msg::msgc13060&, msg::msgs13060& reply) {
    renewShop();
    const LegionWarShopTypeConfig* period = shopPeriod();
    reply.set_jifen(m_shopPoints);
    reply.set_shop_key(period ? period->id : 0);
    reply.set_over_time(m_overTime > 0 ? 0 : shopOverTime());
    addSlots(*reply.mutable_role_solt_list(), m_personalBought);
    addSlots(*reply.mutable_share_solt_list(), m_shareBought);
    addScoreRewards(*reply.mutable_role_jifen_rewarded());
}

// What feeds the war goes to its stores, also above their limit, the rest into the bag.
ItemCounts War::giveGoods(const ItemCounts& items) {
    // Returns all the items, also those that went to the stores, so that the reply can name
    // everything the player got.
    ItemCounts others;
    for (const auto& [id, count] : items) {
        if (const auto store = storeFor(id))
            setStore(*store, storeOf(*store) + count);
        else
            others.emplace_back(id, count);
    }
    m_office.give(others);
    return items;
}

template <class Goods>
void War::buy(const auto& request, auto& reply, std::map<int, int>& bought) {
    renewShop();
    const LegionWarShopTypeConfig* period = shopPeriod();
    const int solt = static_cast<int>(request.solt());
    const Goods* goods = period ? Goods::of(period->share_shop_num, solt) : nullptr;
    // The item has to match as well as the slot, so a request for goods that another period has
    // meanwhile replaced is refused and doesn't buy something else.
    if (!goods || !isOurs(request.city_id()) || goods->item_id != request.item_id()) refuse(kNotOurCity);
    int& count = bought[solt];
    if (count >= goods->limit_time) refuse(kUsedUp);
    // Only goods whose table has such a field ask for a post; for the others this line isn't even
    // compiled.
    if constexpr (requires { goods->buy_power; }) refuseIf(checkPost(goods->buy_power));
    // The number bought so far picks the price and the points of this purchase: the first uses
    // entry 0, the third entry 2. The table therefore needs as many entries as limit_time allows
    // purchases.
    const size_t turn = static_cast<size_t>(count);
    refuseIf(m_office.pay(goods->cost_type, goods->price[turn]));
    if constexpr (requires { goods->barracks_jifen; }) m_shopPoints += goods->barracks_jifen[turn];
    // Counted only after the payment, so a refused one uses up nothing of the limit.
    ++count;
    describe(giveGoods({{goods->item_id, goods->item_num}}), *reply.mutable_reward());
}

void War::buyForSelf(const msg::msgc13061& request, msg::msgs13061& reply) {
    buy<LegionWarPersonalShopConfig>(request, reply, m_personalBought);
    addSlots(*reply.mutable_role_solt_list(), m_personalBought);
}
void War::buyForAll(const msg::msgc13062& request, msg::msgs13062& reply) {
    buy<LegionWarShareShopConfig>(request, reply, m_shareBought);
    addSlots(*reply.mutable_share_solt_list(), m_shareBought);
    reply.set_jifen(m_shopPoints);
}

void War::takeShopReward(const msg::msgc13063& request, msg::msgs13063& reply) {
    renewShop();
    const LegionWarShopJifenConfig* row = LegionWarShopJifenConfig::find(request.id());
    // The insert stands last on purpose: it is reached only if all else holds, so a refused
    // request leaves no mark, and a second request for the same reward fails on it.
    if (!row || row->share_shop_num != m_shopPeriod || m_shopPoints < row->jifen ||
        !m_scoreRewards.insert(static_cast<int>(request.id())).second)
        refuse(kNotReached);
    describe(giveGoods(row->reward), *reply.mutable_reward());
    addScoreRewards(*reply.mutable_role_jifen_rewarded());
}
