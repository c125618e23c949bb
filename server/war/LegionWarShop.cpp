/*
 * Runs the shop of the war, which sells goods to single players and to whole legions in periods. A
 * purchase finds the goods of the current period, takes the price, counts the purchase and hands
 * out the goods; some goods also bring points for the legion. With these points each member can
 * open boxes for himself. All counters belong to m_shopPeriod, and tick clears them when another
 * period begins, after it has given out the boxes that were still closed.
 */
#include "war/LegionWarShop.h"

#include <algorithm>
#include <optional>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "war/LegionWarRules.h"

namespace {

// Returns the store of the war that this item fills, or nothing for other items.
std::optional<LegionMapResType> storeFor(int itemId) {
    // Goods with these ids go to the player's stores in the war. Everything else is given to him
    // as an ordinary item.
    constexpr int kWarFood = 249, kWarCoins = 250, kWarOre = 251;  // rows of ItemConfig
    switch (itemId) {
        case kWarFood: return LegionMapResType::kFood;
        case kWarCoins: return LegionMapResType::kCopper;
        case kWarOre: return LegionMapResType::kOre;
        default: return std::nullopt;
    }
}
constexpr int kShopPause = 120;  // seconds; the shop is closed before it gets new goods

void addSlots(google::protobuf::RepeatedPtrField<msg::msgkingwarshopsoltinfo>& list, const std::map<int, int>& bought) {
    for (const auto& [solt, num] : bought) {
        list.Add()->set_solt(solt);
        list.rbegin()->set_num(num);
    }
}

}  // namespace

// Both times of a row are seconds since the map has opened.
const LegionWarShopTypeConfig* LegionWarShop::periodNow() const {
    const int64_t past = now() - m_war.startTime();
    const LegionWarShopTypeConfig* current = nullptr;
    for (const LegionWarShopTypeConfig& row : LegionWarShopTypeConfig::rows()) {
        if (row.type != LegionWar::roomConfig().type || row.map_level != LegionWar::roomConfig().map_level) continue;
        const int64_t begin = row.start_time;
        // continued_time is the end of the period and not its length: a row with 3600 and 7200 is
        // open for an hour.
        if (past >= begin && past < row.continued_time) current = &row;
        // The pause before a new period wins over a period that is still running. If one begins at
        // 3600, the shop is closed from 3480 on.
        if (past < begin && past >= begin - kShopPause) return nullptr;
    }
    return current;
}

// Returns when the shop will next close or open, or 0 after the last period. With periods from 0
// and from 3600, it gives 3480 at second 1000, and 3600 at second 3500. The rows have to be sorted
// by start_time, since the first one that lies ahead decides.
int64_t LegionWarShop::overTime() const {
    const int64_t past = now() - m_war.startTime();
    int64_t end = 0;
    for (const LegionWarShopTypeConfig& row : LegionWarShopTypeConfig::rows()) {
        if (row.type != LegionWar::roomConfig().type || row.map_level != LegionWar::roomConfig().map_level) continue;
        const int64_t begin = row.start_time;
        if (past < begin - kShopPause) return m_war.startTime() + begin - kShopPause;
        if (past < begin) return m_war.startTime() + begin;
        end = row.continued_time;
    }
    return past < end ? m_war.startTime() + end : 0;
}

void LegionWarShop::addRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list,
                               const WarFighter& self) const {
    for (const LegionWarShopJifenConfig& row : LegionWarShopJifenConfig::rows()) {
        if (row.share_shop_num != m_shopPeriod) continue;
        list.Add()->set_id(row.id);
        list.rbegin()->set_is_get(valueIn(m_scoreRewards, self.id).contains(row.id));
    }
}

bool LegionWarShop::isReady(const WarFighter& self, const LegionWarShopJifenConfig& box) const {
    // The points belong to the legion, but the collected boxes to the player, so each member can
    // open the same box once.
    return box.share_shop_num == m_shopPeriod && valueIn(m_shopPoints, self.legion()) >= box.jifen &&
           !valueIn(m_scoreRewards, self.id).contains(box.id);
}

// When the shop gets new goods, the numbers of purchases and the points for them start at 0 again. Players get the
// contents of the boxes that they could have opened.
void LegionWarShop::tick() {
    const LegionWarShopTypeConfig* period = periodNow();
    // During the pause there is no period, so counters and boxes stay as they are until the new
    // goods arrive.
    if (!period || period->share_shop_num == m_shopPeriod) return;
    for (auto& [id, player] : m_war.players()) {
        ItemCounts unopened;
        for (const LegionWarShopJifenConfig& box : LegionWarShopJifenConfig::rows()) {
            if (isReady(player, box)) addItems(unopened, box.reward);
        }
        // Players whose legion is out get nothing for boxes that they left closed.
        if (unopened.empty() || m_war.isOut(player)) continue;
        give(player, unopened);
        player.announce("军营商店已重新开放，未领取的积分宝箱已存入您的军资");
    }
    // Must follow the loop, because isReady compares boxes with the old period and reads the
    // counters that are cleared here.
    m_shopPeriod = period->share_shop_num;
    m_personalBought.clear();
    m_shareBought.clear();
    m_scoreRewards.clear();
    m_shopPoints.clear();
}

void LegionWarShop::show(WarFighter& self, const msg::msgc13060&, msg::msgs13060& reply) {
    const LegionWarShopTypeConfig* period = periodNow();
    reply.set_jifen(m_shopPoints[self.legion()]);
    // Key 0 tells the client that the shop is closed.
    reply.set_shop_key(period ? period->id : 0);
    reply.set_over_time(m_war.isOut(self) ? 0 : overTime());
    addSlots(*reply.mutable_role_solt_list(), m_personalBought[self.id]);
    addSlots(*reply.mutable_share_solt_list(), m_shareBought[self.legion()]);
    addRewards(*reply.mutable_role_jifen_rewarded(), self);
}

ItemCounts LegionWarShop::give(WarFighter& self, const ItemCounts& items) {
    ItemCounts others;
    for (const auto& [id, count] : items) {
        if (const auto store = storeFor(id))
            LegionWarStores::set(self, *store, LegionWarStores::get(self, *store) + count);
        else
            others.emplace_back(id, count);
    }
    self.give(others);
    // Returns the full list, including what went to the stores, so that the reply can show
    // everything the player got.
    return items;
}

// Serves both shops. `bought` holds the purchases by slot, of the player or of his whole legion,
// and so decides whom the limit applies to.
template <class Goods>
void LegionWarShop::buy(WarFighter& self, const auto& request, auto& reply, std::map<int, int>& bought) {
    const LegionWarShopTypeConfig* period = periodNow();
    const int solt = static_cast<int>(request.solt());
    const auto goods = period ? Goods::of(period->share_shop_num, solt) : nullptr;
    // The item must match, too: a client that still shows the goods of an earlier period can't buy
    // something else from the same slot by mistake.
    if (!goods || !m_war.isOurs(self, request.city_id()) || goods->item_id != request.item_id()) refuse(kNotOurCity);
    int& count = bought[solt];
    if (count >= goods->limit_time) refuse(kUsedUp);
    // Only goods whose table has a buy_power column require a post in the legion.
    if constexpr (requires { goods->buy_power; }) refuseIf(m_war.checkPost(self, goods->buy_power));
    const int* points = nullptr;
    // Uses the same count as the price, from before this purchase: for the third one, both steps
    // are looked up with 2.
    if constexpr (requires { goods->barracks_jifen; }) points = stepOf(goods->barracks_jifen, count);
    // The last step that can refuse. Points, counter and goods follow, so a failed payment changes
    // none of them.
    refuseIf(self.pay(goods->cost_type, mustExist(stepOf(goods->price, count))));
    if (points) m_shopPoints[self.legion()] += *points;
    ++count;
    describe(give(self, {{goods->item_id, goods->item_num}}), *reply.mutable_reward());
    self.count(ProgressType::kShopping, 0, 1);
}

void LegionWarShop::buyForSelf(WarFighter& self, const msg::msgc13061& request, msg::msgs13061& reply) {
    buy<LegionWarPersonalShopConfig>(self, request, reply, m_personalBought[self.id]);
    addSlots(*reply.mutable_role_solt_list(), m_personalBought[self.id]);
}

void LegionWarShop::buyForAll(WarFighter& self, const msg::msgc13062& request, msg::msgs13062& reply) {
    buy<LegionWarShareShopConfig>(self, request, reply, m_shareBought[self.legion()]);
    addSlots(*reply.mutable_share_solt_list(), m_shareBought[self.legion()]);
    reply.set_jifen(m_shopPoints[self.legion()]);
    // The purchase has changed the counters and points that the legion shares, so others get a
    // fresh view of the shop, each with his own purchases and boxes.
    showOthers(self.id, [this](Peer& other) {
        // Someone who hasn't entered the war has no fighter here for whom the shop could be shown.
        if (!m_war.hasEntered(other.role().id)) return;
        msg::msgs13060 shop;
        show(m_war.player(other.role().id), {}, shop);
        other.send(shop);
    });
}

void LegionWarShop::takeReward(WarFighter& self, const msg::msgc13063& request, msg::msgs13063& reply) {
    const auto row = LegionWarShopJifenConfig::find(request.id());
    if (!row || !isReady(self, *row)) refuse(kNotReached);
    // Noted before the reply is filled, so addRewards already shows the box as collected. The
    // legion's points aren't spent, since `jifen` is a threshold and not a price.
    m_scoreRewards[self.id].insert(row->id);
    describe(give(self, row->reward), *reply.mutable_reward());
    addRewards(*reply.mutable_role_jifen_rewarded(), self);
}

namespace {

// Registered as a view, so a player can still look at the shop after his legion is out, while
// buying and opening boxes are refused then.
const LegionWarView views[]{{&LegionWar::shop, &LegionWarShop::show}};
const LegionWarAct acts[]{{&LegionWar::shop, &LegionWarShop::buyForSelf},
                          {&LegionWar::shop, &LegionWarShop::buyForAll},
                          {&LegionWar::shop, &LegionWarShop::takeReward}};

}  // namespace
