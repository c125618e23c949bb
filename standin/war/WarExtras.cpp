/*
 * Answers the player's requests about rewards, stratagems, the shop and the war box, and moves
 * these things on as time passes. A request is first checked against the config tables, then paid
 * for and recorded, and changed values are pushed to the client besides the reply. The tables'
 * times are seconds from startTime(). What the player owns stands in m_own, what his legion shares
 * in m_legions, and running stratagems in m_effects. tickExtras() has to be called regularly, as
 * expired effects, yields, ranking and the box are dealt with there.
 */
#include <algorithm>
#include <array>

#include "Items.h"
#include "Tables.h"
#include "war/War.h"

// What goes on beside the fighting: stores, points, stratagems, the barracks shop, the war box.

namespace {

constexpr int kWarFood = 249, kWarCoins = 250, kWarOre = 251;  // goods that go to the war's stores
constexpr int kShopPause = 120;                                // it closes before its next goods come

// Gives a pointer into the table itself, not a copy, or null if no row matches. The callers that
// look for ArgConfig rows dereference it at once, so those rows have to exist.
const nlohmann::json* findRow(const char* table, const auto& matches) {
    const nlohmann::json& rows = rowsOf(table);
    const auto row = std::ranges::find_if(rows, matches);
    return row == rows.end() ? nullptr : &*row;
}

void describe(const WarItems& items, google::protobuf::RepeatedPtrField<msg::msgitemreward>& out) {
    for (const auto& [id, count] : items) {
        out.Add()->set_id(id);
        out.rbegin()->set_num(static_cast<int>(count));
    }
}

}  // namespace

// --- stores

int64_t War::mostOf(LegionMapResType type) const {
    if (type == LegionMapResType::kFood) return m_room["max_food"];
    if (type == LegionMapResType::kCopper) return m_room["max_coin"];
    // Ore has no fixed limit: each warehouse that the player's side holds adds its part, so losing
    // one lowers the limit, and without any it is 0.
    double most = 0;
    for (const auto& [id, land] : m_cities) {
        if (isOurs(id) && land.build_type() == static_cast<int>(LegionBuildType::kWarehouse))
            most += techOf(land, LegionTechType::kAddMaxMineral, LegionTechAttrType::kWarehouseMaxMineralLimit);
    }
    return static_cast<int64_t>(most);
}

// Negative amounts are taken off without a check, so takeStore() makes sure beforehand that there
// is enough. With a limit of 1000, 980 + 50 ends at 1000, while 1200 + 50 stays at 1200 and sends
// nothing.
void War::addStore(LegionMapResType type, int64_t amount) {
    const int64_t old = type == LegionMapResType::kFood     ? m_own.food()
                        : type == LegionMapResType::kCopper ? m_own.coin()
                                                            : m_own.ore();
    // What is above the limit stays, but nothing is added to it.
    const int64_t value = amount > 0 ? std::max(old, std::min(old + amount, mostOf(type))) : old + amount;
    if (value == old) return;
    if (type == LegionMapResType::kFood) m_own.set_food(value);
    if (type == LegionMapResType::kCopper) m_own.set_coin(value);
    if (type == LegionMapResType::kOre) m_own.set_ore(value);
    msg::msgs13031 push;
    push.set_res_type(static_cast<int>(type));
    push.set_res_value(value);
    m_office.send(push);
}

// All or nothing; gives the code of what is lacking.
int War::takeStore(LegionMapResType type, int64_t amount) {
    if (type == LegionMapResType::kFood && m_own.food() < amount) return kNoFood;
    if (type == LegionMapResType::kCopper && m_own.coin() < amount) return kNoCoins;
    if (type == LegionMapResType::kOre && m_own.ore() < amount) return kNoOre;
    // Goes through addStore() so that the client hears of the new value. An amount of 0 passes the
    // checks, changes nothing and sends nothing.
    addStore(type, -amount);
    return 0;
}

// --- points

void War::credit(LegionIntegralType source, int64_t amount) {
    // The row's id is put together from the room's thousands, its level and the kind of deed: room
    // 2003 at level 3 with source 5 gives 2 * 10000 + 300 + 5 = 20305.
    const int id =
        m_room["id"].get<int>() / 1000 * 10000 + m_room["map_level"].get<int>() * 100 + static_cast<int>(source);
    const nlohmann::json row = rowOf("LegionWarPrestigeIntegralConfig", "id", id);
    auto detail =
        std::ranges::find(*m_own.mutable_score_detail_list(), static_cast<int>(source), &msg::score_detail::type);
    msg::score_detail& entry =
        detail == m_own.mutable_score_detail_list()->end() ? *m_own.add_score_detail_list() : *detail;
    entry.set_type(static_cast<int>(source));
    // Whole points only, and no more than this kind of deed has left. At a ratio of 100 an amount
    // of 250 brings 2 points and the other 50 are lost; with a maximum of 500 and 499 already
    // earned, just 1 is added.
    const int64_t points =
        std::min(amount / row["ratio"].get<int64_t>(), row["integral_max"].get<int64_t>() - entry.score());
    if (points <= 0) return;
    entry.set_score(entry.score() + points);
    m_own.set_score(m_own.score() + points);
    tellPoints();
    // The same points are kept in three places: the player's own score, his legion's sum and his
    // entry in the legion's member list, which the ranking reads. They have to change together, or
    // the client shows different scores in different windows.
    msg::legiongroup& legion = m_legions[m_own.group_id()];
    legion.set_group_jifen(legion.group_jifen() + points);
    for (msg::legionrole& role : *legion.mutable_role_list()) {
        if (role.base().id() != m_office.playerId()) continue;
        role.set_score(m_own.score());
        msg::msgs13003 push;
        *push.add_role_list() = role;
        m_office.send(push);
    }
    msg::msgs13030 push;
    push.set_group_id(legion.group_id());
    push.set_jifen(legion.group_jifen());
    m_office.send(push);
}

// Needs two sums at once, the player's own points and his legion's. The claim is recorded before
// the goods are given, and a reward_id that stands in the list already is refused.
void War::ask(const msg::msgc13065& request) {
    const nlohmann::json row = rowOf("LegionWarLegionIntegralConfig", "id", static_cast<int>(request.reward_id()));
    const bool isTaken = std::ranges::count(m_own.scorereward_list(), request.reward_id()) > 0;
    if (row.is_null() || isTaken || m_own.score() < row["need_prestige_integral"].get<int64_t>() ||
        m_legions[m_own.group_id()].group_jifen() < row["need_group_integral"].get<int64_t>())
        return refuse<msg::msgs13065>(kNotReached);
    m_own.add_scorereward_list(request.reward_id());
    m_office.give(row["reward_list"].get<WarItems>());
    msg::msgs13065 reply;
    reply.set_reward_id(request.reward_id());
    answer(reply);
}

void War::ask(const msg::msgc13066&) {
    const auto& goal =
        *findRow("ArgConfig", [](const auto& row) { return row["id"] == "legion_war_special_task_arg"; });
    const auto& reward =
        *findRow("ArgConfig", [](const auto& row) { return row["id"] == "legion_war_special_task_reward"; });
    // The goal's first number is the score a member needs, the second is how many members must
    // have reached it. With 500 and 10, nine members at 500 or more are not enough.
    const auto done = std::ranges::count_if(m_legions[m_own.group_id()].role_list(), [&](const auto& role) {
        return role.score() >= goal["arg"][0].template get<int64_t>();
    });
    if (m_own.group_scorereward() || done < goal["arg"][1].get<int64_t>()) return refuse<msg::msgs13066>(kNotReached);
    m_own.set_group_scorereward(true);
    m_office.give(reward["arg"].get<WarItems>());
    answer(msg::msgs13066());
}

// --- stratagems

double War::planArg(LegionStrategyType type, size_t index) {
    return rowOf("LegionWarPlanConfig", "item_id", static_cast<int>(type))["arg"][index];
}
// Asks about the city alone, whichever legion the effect belongs to, while holdsFor() asks about
// the legion, whichever the city. For both an effect is over in the second of its hold_endtime,
// even if tickExtras() has not removed it yet.
bool War::holds(LegionStrategyType type, int64_t cityId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.city_id() == cityId && effect.hold_endtime() > now();
    });
}
bool War::holdsFor(LegionStrategyType type, int64_t legionId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.group_id() == legionId &&
               effect.hold_endtime() > now();
    });
}

void War::ask(const msg::msgc13028& request) {
    if (m_overTime > 0) return refuse<msg::msgs13028>(kOutOfWar);
    const nlohmann::json row = rowOf("LegionWarPlanConfig", "item_id", static_cast<int>(request.type()));
    const auto plan = std::ranges::find(*m_own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    if (row.is_null() || plan == m_own.mutable_junce_list()->end() ||
        !m_cities.contains(static_cast<int>(request.city_id())))
        return refuse<msg::msgs13028>(kNoWay);
    if (const int error = checkPost(row["use_power"])) return refuse<msg::msgs13028>(error);
    // Counted from the war's start: with a can_use_time of 600 the plan is refused during the
    // first 600 seconds.
    if (now() < startTime() + row["can_use_time"].get<int>()) return refuse<msg::msgs13028>(kBeforeFight);
    if (plan->count() <= 0 || plan->cd_endtime() > now()) return refuse<msg::msgs13028>(kUsedUp);
    msg::legiongroup& legion = m_legions[m_own.group_id()];
    if (legion.trick_value() < row["cost"].get<int64_t>()) return refuse<msg::msgs13028>(kNoBags);

    // Nothing refuses from here on, so the legion's bags, the player's stock and the plan's pause
    // change together or not at all.
    legion.set_trick_value(legion.trick_value() - row["cost"].get<int64_t>());
    plan->set_count(plan->count() - 1);
    plan->set_use_count(plan->use_count() + 1);
    plan->set_cd_endtime(now() + row["cd_time"].get<int>());
    msg::msgs13067 bags;
    bags.set_trick_value(legion.trick_value());
    m_office.send(bags);
    msg::msgs13032 stock;
    *stock.mutable_junce() = *plan;
    m_office.send(stock);

    msg::msgs13027 effects;
    // Remembers what it removes, so that the client can drop the same entries. It does not matter
    // which legion an effect belongs to.
    const auto end = [&](int64_t type) {
        std::erase_if(m_effects, [&](const msg::legionjunce& effect) {
            const bool isIt = effect.type() == type && effect.city_id() == request.city_id();
            if (isIt) *effects.add_del_entry_list() = effect;
            return isIt;
        });
    };
    // A new effect replaces one of its type on this city, so times do not add up: 100 seconds left
    // and a hold_time of 300 make 300, not 400.
    end(request.type());
    // kPoZhen lifts kBaGua from the city at once, whether or not it leaves an effect of its own.
    if (request.type() == static_cast<int>(LegionStrategyType::kPoZhen))
        end(static_cast<int>(LegionStrategyType::kBaGua));
    if (row["hold_time"] > 0) {
        msg::legionjunce& effect = m_effects.emplace_back();
        effect.set_id(nextId());
        effect.set_type(request.type());
        effect.set_group_id(m_own.group_id());
        effect.set_city_id(request.city_id());
        effect.set_hold_endtime(now() + row["hold_time"].get<int>());
        *effects.add_update_entry_list() = effect;
    }
    // The message is empty if the plan neither lifted an effect nor has a hold_time; then there is
    // nothing to tell.
    if (effects.ByteSizeLong() > 0) m_office.send(effects);
    msg::msgs13028 reply;
    reply.set_city_id(request.city_id());
    reply.set_type(request.type());
    answer(reply);
}

void War::ask(const msg::msgc13029& request) {
    const auto plan = std::ranges::find(*m_own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    if (plan == m_own.mutable_junce_list()->end() || plan->cd_endtime() <= now())
        return refuse<msg::msgs13029>(kUsedUp);
    const double left = static_cast<double>(plan->cd_endtime() - now());
    // Cut to whole diamonds, plus one, so that even the last second has a price: 90 seconds at a
    // coefficient of 0.5 cost 45 + 1 = 46. Only the pause is bought off; the plan's count stays as
    // it is.
    const auto price = static_cast<int64_t>(left * numberOf("legion_war_clean_cd_coefficient")) + 1;
    if (const int error = m_office.pay(Item::diamond, price)) return refuse<msg::msgs13029>(error);
    plan->set_cd_endtime(0);
    msg::msgs13032 stock;
    *stock.mutable_junce() = *plan;
    m_office.send(stock);
    msg::msgs13029 reply;
    reply.set_type(request.type());
    answer(reply);
}

// --- the barracks shop

// The one whose goods are sold now, or null while it is closed.
const nlohmann::json* War::shopPeriod() const {
    const int64_t past = now() - startTime();
    const nlohmann::json* current = nullptr;
    for (const auto& row : rowsOf("LegionWarShopTypeConfig")) {
        if (row["type"] != m_room["type"] || row["map_level"] != m_room["map_level"]) continue;
        const int64_t begin = row["start_time"];
        if (past >= begin && past < begin + row["continued_time"].get<int64_t>()) current = &row;
        // Closes the shop for the last 120 seconds before new goods, even while the old period is
        // still running. For goods due at 3600 that is from 3480 to 3599. Returning at once
        // overrules a current row found earlier in the loop.
        if (past < begin && past >= begin - kShopPause) return nullptr;
    }
    return current;
}

// Gives the server time at which the countdown shown in the shop ends, or 0 after the last period.
// The rows must be sorted by start_time, as the first one still ahead decides. With goods due at
// 3600, second 1000 gives the start plus 3480, and second 3500, within the pause, the start plus
// 3600.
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

// Goes by m_shopPeriod and not by the clock, since the shop points and claims kept here belong to
// that period too.
void War::addScoreRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list) const {
    for (const auto& row : rowsOf("LegionWarShopJifenConfig")) {
        if (row["share_shop_num"] != m_shopPeriod) continue;
        list.Add()->set_id(row["id"]);
        list.rbegin()->set_is_get(m_scoreRewards.contains(row["id"]));
    }
}

void War::ask(const msg::msgc13060&) {
    const nlohmann::json* period = shopPeriod();
    // Purchases, points and claims count for one period, so the first look at a new one clears
    // them all. While the shop is closed period is null, and the old ones stay.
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
WarItems War::giveGoods(const WarItems& items) {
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
    // The whole list goes back, with the goods that went to the stores, as the replies show the
    // player everything he has got.
    return items;
}

// Serves both shops. Whether Reply has a jifen field decides between them at compile time: with it
// a purchase brings shop points and the share slots are sent back, without it the role slots are.
template <class Request, class Reply>
void War::buy(const Request& request, Reply reply, const char* table, std::map<int, int>& bought) {
    const nlohmann::json* period = shopPeriod();
    // While the shop is closed period is null and no row matches, so the purchase is refused just
    // like one from an unknown slot.
    const nlohmann::json* goods = findRow(table, [&](const auto& row) {
        return period && row["shop_num"] == (*period)["share_shop_num"] && row["solt"] == request.solt();
    });
    const bool isHere = isOurs(request.city_id());
    // The item has to be the one in the slot, so a client that still shows the last period's goods
    // does not buy something else instead.
    if (!goods || !isHere || (*goods)["item_id"] != request.item_id()) return refuse<Reply>(kNotOurCity);
    // Looked up after the checks above, because this makes an entry of 0 for a slot not bought
    // from before, and one that is not on sale should leave none.
    int& count = bought[static_cast<int>(request.solt())];
    if (count >= (*goods)["limit_time"].get<int>()) return refuse<Reply>(kUsedUp);
    if (goods->contains("buy_power")) {
        if (const int error = checkPost((*goods)["buy_power"])) return refuse<Reply>(error);
    }
    // Prices go by turn: the first purchase costs price[0], the second price[1]. The list
    // therefore needs an entry for each purchase that limit_time allows, and so does
    // barracks_jifen where points are given.
    const size_t turn = static_cast<size_t>(count);
    // Payment is the last thing that can refuse, so a player who is turned away has lost nothing.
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
    // The insertion stands last in the condition, so a claim is recorded only if all else is
    // fulfilled. It yields false for a reward that has been claimed already.
    if (row.is_null() || row["share_shop_num"] != m_shopPeriod || m_shopPoints < row["jifen"].get<int64_t>() ||
        !m_scoreRewards.insert(static_cast<int>(request.id())).second)
        return refuse<msg::msgs13063>(kNotReached);
    msg::msgs13063 reply;
    describe(giveGoods(row["reward"].get<WarItems>()), *reply.mutable_reward());
    addScoreRewards(*reply.mutable_role_jifen_rewarded());
    answer(reply);
}

// --- the war box

void War::ask(const msg::msgc13064&) {
    msg::msgs13064 reply;
    reply.set_box_id(m_box);
    reply.mutable_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
    answer(reply);
}

// It is announced, stands on three cities, and goes to those who hold them at its end.
void War::tickBox() {
    // The id is made of the room's thousands, its level and a 1: room 2003 at level 3 gives 2000 +
    // 30 + 1 = 2031.
    const nlohmann::json row = rowOf("LegionWarBoxConfig", "id",
                                     m_room["id"].get<int>() / 1000 * 1000 + m_room["map_level"].get<int>() * 10 + 1);
    const int64_t past = now() - startTime();
    // With a notice at 600, an appearance at 900 and the settling at 1800, the box is on from 600
    // to 1799 and stands on its cities from 900 to 1799.
    const bool isOn = past >= row["notice_time"].get<int64_t>() && past < row["settling_time"].get<int64_t>();
    const bool isThere = isOn && past >= row["appear_time"].get<int64_t>();
    // m_box and m_boxCities together hold the state of the last tick. As long as it is unchanged
    // nothing happens, so the reward is given once and the client is not told every second.
    if (m_box == (isOn ? row["id"].get<int>() : 0) && m_boxCities.empty() == !isThere) return;
    if (!isThere) {
        // There are cities in the list only if the box has just gone, so its announcement gives
        // nothing here. The reward is given for each city held: two cities bring it twice.
        for (const int64_t id : m_boxCities) {
            if (isOurs(id)) m_office.give(row["reward_item"].get<WarItems>());
        }
    }
    m_box = isOn ? row["id"].get<int>() : 0;
    m_boxCities.clear();
    if (isThere) {
        m_boxCities = row["city_id"].get<std::vector<int64_t>>();
        m_boxCities.resize(row["num"]);
    }
    // Answers as if the client had asked, so that it learns of the box's new state by itself.
    ask(msg::msgc13064());
}

// --- what time brings

void War::tickExtras() {
    constexpr int kYieldEvery = 10, kRankingEvery = 30;
    tickBox();
    msg::msgs13027 ended;
    // Burning waits until the removal is over, since m_effects must not change while erase_if()
    // goes through it.
    std::vector<msg::legionjunce> burning;
    std::erase_if(m_effects, [&](const msg::legionjunce& effect) {
        if (effect.hold_endtime() > now()) return false;
        *ended.add_del_entry_list() = effect;
        // kTuCheng strikes when its time has run out, not when it is used. Then the city's guards
        // of type kRoleTroop are disbanded and its other guards stay. One that a newer plan has
        // replaced before that does not burn.
        if (effect.type() == static_cast<int>(LegionStrategyType::kTuCheng)) burning.push_back(effect);
        return true;
    });
    for (const msg::legionjunce& fire : burning) {
        const City land = m_cities.at(static_cast<int>(fire.city_id()));
        for (const int64_t id : guardsOf(land)) {
            if (m_troops.at(id).type() == static_cast<int>(LegionTroopType::kRoleTroop)) disband(m_troops.at(id));
        }
    }
    if (ended.del_entry_list_size() > 0) m_office.send(ended);

    if (now() >= m_nextYield) {
        // Counted from now, so after a long gap between ticks one portion is added, not all that
        // were missed.
        m_nextYield = now() + kYieldEvery;
        constexpr double kMainFood = 200, kMainCoins = 80;  // each second
        double food = kMainFood, coins = kMainCoins;
        for (auto& [id, land] : m_cities) {
            if (isOurs(id)) {
                food += techOf(land, LegionTechType::kAddProductFood, LegionTechAttrType::kFarmlandResAddProduct);
                coins += techOf(land, LegionTechType::kAddProductCoin, LegionTechAttrType::kMarketResAddProduct);
            }
            // Ore comes from the holes until they are empty.
            const double oreEnd = m_room["minerals_max"].get<double>() / m_room["minerals_per_time"].get<double>();
            const auto most = static_cast<int64_t>(
                techOf(land, LegionTechType::kAddMaxMineral, LegionTechAttrType::kWarehouseMaxMineralLimit));
            const bool isMine = land.build_type() == static_cast<int>(LegionBuildType::kMintage);
            if (!isMine || !isOurs(id) || static_cast<double>(now() - startTime()) > 2 * oreEnd) continue;
            const auto ore = static_cast<int64_t>(m_room["minerals_per_time"].get<double>()) * kYieldEvery;
            // The ore is laid up in the city that yields it, up to that city's own limit; the
            // player's store gets none of it here.
            change(land).set_ore_num(std::min(most, land.ore_num() + ore));
        }
        // The rate is cut to whole units per second before it is multiplied: 200 + 15.5 food
        // becomes 215 * 10 = 2150, not 2155.
        addStore(LegionMapResType::kFood, static_cast<int64_t>(food) * kYieldEvery);
        addStore(LegionMapResType::kCopper, static_cast<int64_t>(coins) * kYieldEvery);
    }
    if (now() >= m_nextRanking) {
        m_nextRanking = now() + kRankingEvery;
        // These pointers lead into m_legions, so no role may be added or removed there before the
        // message is filled.
        std::vector<std::pair<const msg::legionrole*, std::string>> roles;
        for (auto& [id, legion] : m_legions) {
            for (msg::legionrole& role : *legion.mutable_role_list()) {
                // The others gain a random 0 to 39 points each round while there is fighting. The
                // player is left out, as his score has to match his own deeds, which credit()
                // counts.
                if (role.base().id() != m_office.playerId() && isFighting())
                    role.set_score(role.score() + static_cast<int64_t>(m_random() % 40));
                roles.emplace_back(&role, legion.group_name());
            }
        }
        std::ranges::sort(roles, [](const auto& a, const auto& b) { return a.first->score() > b.first->score(); });
        msg::msgs13069 push;
        for (const auto& [role, legion] : roles) {
            msg::legionrankrole& entry = *push.mutable_rank_info()->add_list();
            entry.set_roleid(role->base().id());
            entry.set_role_name(role->base().name());
            entry.set_group_name(legion);
            entry.set_value(role->score());
        }
        m_office.send(push);
    }
    const auto& bags = *findRow("ArgConfig", [](const auto& row) { return row["id"] == "legion_war_silkbag_add"; });
    const auto& most =
        *findRow("ArgConfig", [](const auto& row) { return row["id"] == "legion_war_silkbag_initial_max"; });
    if (now() >= m_nextBags) {
        const bool isFirst = m_nextBags == m_id;
        m_nextBags = now() + bags["arg"][0].get<int64_t>();
        if (isFirst) return;
        msg::legiongroup& legion = m_legions[m_own.group_id()];
        // What exceeds the limit is lost: with 95 bags, 10 more and a limit of 100, the legion has
        // 100.
        legion.set_trick_value(
            std::min(legion.trick_value() + bags["arg"][1].get<int64_t>(), most["arg"][1].get<int64_t>()));
        msg::msgs13067 push;
        push.set_trick_value(legion.trick_value());
        m_office.send(push);
    }
}
