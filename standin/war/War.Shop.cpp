#include <algorithm>

#include "Pool.h"
#include "Tables.h"
#include "war/War.h"

// The barracks shop.

namespace {

constexpr int kWarFood = 249, kWarCoins = 250, kWarOre = 251;  // goods that go to the war's stores
constexpr int kShopPause = 120;                                // it closes before its next goods come

const nlohmann::json* findRow(const char* table, const auto& matches) {
    const nlohmann::json& rows = rowsOf(table);
    const auto row = std::ranges::find_if(rows, matches);
    return row == rows.end() ? nullptr : &*row;
}

}  // namespace

// The one whose goods are sold now, or null while it is closed.
const nlohmann::json* War::shopPeriod() const {
    const int64_t past = now() - startTime();
    const nlohmann::json* current = nullptr;
    for (const auto& row : rowsOf("LegionWarShopTypeConfig")) {
        if (row["type"] != m_room["type"] || row["map_level"] != m_room["map_level"]) continue;
        const int64_t begin = row["start_time"];
        if (past >= begin && past < begin + row["continued_time"].get<int64_t>()) current = &row;
        if (past < begin && past >= begin - kShopPause) return nullptr;
    }
    return current;
}

int64_t War::shopOverTime() const {
    const int64_t past = now() - startTime();
    int64_t end = 0;
    for (const auto& row : rowsOf("LegionWarShopTypeConfig")) {
        if (row["type"] != m_room["type"] || row["map_level"] != m_room["map_level"]) continue;
        const int64_t begin = row["start_time"];
        if (past < begin - kShopPause) return startTime() + begin - kShopPause;
        if (past < begin) return startTime() + begin;
        end = begin + row["continued_time"].get<int64_t>();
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
    for (const auto& row : rowsOf("LegionWarShopJifenConfig")) {
        if (row["share_shop_num"] != m_shopPeriod) continue;
        list.Add()->set_id(row["id"]);
        list.rbegin()->set_is_get(m_scoreRewards.contains(row["id"]));
    }
}

void War::ask(const msg::msgc13060&) {
    const nlohmann::json* period = shopPeriod();
    if (period && (*period)["share_shop_num"] != m_shopPeriod) {
        m_shopPeriod = (*period)["share_shop_num"];
        m_personalBought.clear();
        m_shareBought.clear();
        m_scoreRewards.clear();
        m_shopPoints = 0;
    }
    msg::msgs13060 reply;
    reply.set_jifen(m_shopPoints);
    reply.set_shop_key(period ? (*period)["id"].get<int>() : 0);
    reply.set_over_time(m_overTime > 0 ? 0 : shopOverTime());
    addSlots(*reply.mutable_role_solt_list(), m_personalBought);
    addSlots(*reply.mutable_share_solt_list(), m_shareBought);
    addScoreRewards(*reply.mutable_role_jifen_rewarded());
    answer(reply);
}

// What feeds the war goes to its stores, the rest into the bag.
ItemCounts War::giveGoods(const WarItems& items) {
    WarItems others;
    for (const auto& [id, count] : items) {
        if (id == kWarFood)
            addStore(LegionMapResType::kFood, count);
        else if (id == kWarCoins)
            addStore(LegionMapResType::kCopper, count);
        else if (id == kWarOre)
            addStore(LegionMapResType::kOre, count);
        else
            others.emplace_back(id, count);
    }
    m_office.give(others);
    return {items.begin(), items.end()};
}

template <class Request, class Reply>
void War::buy(const Request& request, Reply reply, const char* table, std::map<int, int>& bought) {
    const nlohmann::json* period = shopPeriod();
    const nlohmann::json* goods = findRow(table, [&](const auto& row) {
        return period && row["shop_num"] == (*period)["share_shop_num"] && row["solt"] == request.solt();
    });
    const bool isHere = isOurs(request.city_id());
    if (!goods || !isHere || (*goods)["item_id"] != request.item_id()) return refuse<Reply>(kNotOurCity);
    int& count = bought[static_cast<int>(request.solt())];
    if (count >= (*goods)["limit_time"].get<int>()) return refuse<Reply>(kUsedUp);
    if (goods->contains("buy_power")) {
        if (const int error = checkPost((*goods)["buy_power"])) return refuse<Reply>(error);
    }
    const size_t turn = static_cast<size_t>(count);
    if (const int error = m_office.pay((*goods)["cost_type"], (*goods)["price"][turn])) return refuse<Reply>(error);
    if constexpr (requires { reply.jifen(); }) m_shopPoints += (*goods)["barracks_jifen"][turn].get<int>();
    ++count;
    describe(giveGoods({{(*goods)["item_id"], (*goods)["item_num"]}}), *reply.mutable_reward());
    if constexpr (requires { reply.jifen(); }) {
        reply.set_jifen(m_shopPoints);
        addSlots(*reply.mutable_share_solt_list(), bought);
    } else {
        addSlots(*reply.mutable_role_solt_list(), bought);
    }
    answer(reply);
}

void War::ask(const msg::msgc13061& request) {
    buy(request, msg::msgs13061(), "LegionWarPersonalShopConfig", m_personalBought);
}
void War::ask(const msg::msgc13062& request) {
    buy(request, msg::msgs13062(), "LegionWarShareShopConfig", m_shareBought);
}

void War::ask(const msg::msgc13063& request) {
    const nlohmann::json row = rowOf("LegionWarShopJifenConfig", "id", static_cast<int>(request.id()));
    if (row.is_null() || row["share_shop_num"] != m_shopPeriod || m_shopPoints < row["jifen"].get<int64_t>() ||
        !m_scoreRewards.insert(static_cast<int>(request.id())).second)
        return refuse<msg::msgs13063>(kNotReached);
    msg::msgs13063 reply;
    describe(giveGoods(row["reward"].get<WarItems>()), *reply.mutable_reward());
    addScoreRewards(*reply.mutable_role_jifen_rewarded());
    answer(reply);
}
