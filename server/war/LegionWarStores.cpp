/*
 * Changes the resources of players and cities during the war. For players, add applies the limits
 * and set stores the value and tells the client, so yields, payments and plunder all end in set.
 * The tick works in three passes: find the legions with players, go through the cities, then pay
 * the players. Ore and soldiers are written to the cities instead, and plunder moves ore when a
 * warehouse changes hands.
 */
#include "war/LegionWarStores.h"

#include <algorithm>
#include <cmath>

#include "Tables.h"
#include "Util/FindIn.h"
#include "war/LegionWar.h"

namespace {

// Returns the maximum of ore in this building.
double roomFor(const msg::legioncity& city) {
    return techOf(city, LegionTechType::kAddMaxMineral, LegionTechAttrType::kWarehouseMaxMineralLimit);
}

}  // namespace

// Food and copper have fixed limits. The limit for ore is the sum over the legion's warehouses, so
// it is 0 without one and changes with each capture.
int64_t LegionWarStores::maxOf(int64_t legionId, LegionMapResType type) const {
    if (type == LegionMapResType::kFood) return LegionWar::roomConfig().max_food;
    if (type == LegionMapResType::kCopper) return LegionWar::roomConfig().max_coin;
    double max = 0;
    for (const auto& [id, city] : m_war.cities()) {
        if (city.group_id() == legionId && city.build_type() == static_cast<int>(LegionBuildType::kWarehouse))
            max += roomFor(city);
    }
    return static_cast<int64_t>(max);
}

int64_t LegionWarStores::get(const WarFighter& self, LegionMapResType type) {
    if (type == LegionMapResType::kFood) return self.own.food();
    return type == LegionMapResType::kCopper ? self.own.coin() : self.own.ore();
}

void LegionWarStores::add(WarFighter& self, LegionMapResType type, int64_t amount) {
    // With a limit of 1000, 950 plus 100 becomes 1000, while 1200 stays 1200. A negative amount
    // skips the limit and isn't stopped at zero, so callers must check it first, as take does.
    const int64_t old = get(self, type);
    set(self, type, amount > 0 ? std::max(old, std::min(old + amount, maxOf(self.legion(), type))) : old + amount);
}

void LegionWarStores::set(WarFighter& self, LegionMapResType type, int64_t value) {
    // An unchanged value sends nothing, so a full store causes no message at each yield.
    if (value == get(self, type)) return;
    if (type == LegionMapResType::kFood) self.own.set_food(value);
    if (type == LegionMapResType::kCopper) self.own.set_coin(value);
    if (type == LegionMapResType::kOre) self.own.set_ore(value);
    msg::msgs13031 push;
    push.set_res_type(static_cast<int>(type));
    push.set_res_value(value);
    self.send(push);
}

int LegionWarStores::take(WarFighter& self, LegionMapResType type, int64_t amount) {
    if (type == LegionMapResType::kFood && self.own.food() < amount) return kNoFood;
    if (type == LegionMapResType::kCopper && self.own.coin() < amount) return kNoCoins;
    if (type == LegionMapResType::kOre && self.own.ore() < amount) return kNoOre;
    add(self, type, -amount);
    return 0;
}

void LegionWarStores::tick() {
    constexpr int kEvery = 10;
    constexpr double kMainFood = 200, kMainCoins = 80;  // a player's income per second without farmlands and markets
    if (now() < m_nextYield) return;
    // Counted from now, not from the time that was due: a late tick moves the later yields and
    // pays nothing extra.
    m_nextYield = now() + kEvery;
    struct Yield {
        double food = kMainFood, coins = kMainCoins;
    };
    std::map<int64_t, Yield> yields;  // by legion; only those with players
    for (const auto& [id, player] : m_war.players()) {
        // The index alone creates the entry with the basic income. One player who isn't out is
        // enough for his legion.
        if (!m_war.isOut(player)) yields[player.legion()];
    }
    const std::vector<double> smallHoles = ArgConfig::getList("legion_war_small_ore_hole");
    // Returns the ore per second that the city's mine gets from its ore cave; 0 if the cave is empty.
    const auto oreFor = [&](int city) {
        // The cave empties by time alone, whether or not the mine had room for the ore. With 6000
        // ore at 10 per second it gives ore for 600 seconds from the start of the war.
        const LegionMapRoomConfig& row = LegionWar::roomConfig();
        const bool isSmall = std::ranges::count(smallHoles, city) > 0;
        const double speed = isSmall ? row.minerals_per_time : row.minerals_per_time1;
        const double seconds = (isSmall ? row.minerals_max : row.minerals_max1) / speed;
        return static_cast<double>(now() - m_war.startTime()) < seconds ? speed : 0;
    };
    for (auto& [id, city] : m_war.cities()) {
        if (city.build_type() == static_cast<int>(LegionBuildType::kMintage)) {  // also in neutral cities
            const double ore = static_cast<double>(city.ore_num()) + std::floor(oreFor(id) * kEvery);
            const auto kept = static_cast<int64_t>(std::min(ore, roomFor(city)));
            // A mine already above its limit keeps its ore, because only a rise is written.
            if (kept > city.ore_num()) m_war.change(city).set_ore_num(kept);
        }
        Yield* yield = findIn(yields, city.group_id());
        // Legions without players have no entry, so their barracks recruit nobody here.
        if (!yield) continue;
        yield->food += techOf(city, LegionTechType::kAddProductFood, LegionTechAttrType::kFarmlandResAddProduct);
        yield->coins += techOf(city, LegionTechType::kAddProductCoin, LegionTechAttrType::kMarketResAddProduct);
        if (city.build_type() == static_cast<int>(LegionBuildType::kBarracks)) {
            const double recruits =
                techOf(city, LegionTechType::kProductHpSpeed, LegionTechAttrType::kBarracksProductHpSpeed) * kEvery;
            const double max = techOf(city, LegionTechType::kAddMaxHp, LegionTechAttrType::kBarracksMaxHpLimit);
            // The cast drops fractions: 100 soldiers plus 0.5 recruits stay 100, and the half
            // isn't carried over.
            const auto soldiers = static_cast<int64_t>(std::min(static_cast<double>(city.force_num()) + recruits, max));
            if (soldiers > city.force_num()) m_war.change(city).set_force_num(soldiers);
        }
    }
    for (auto& [id, player] : m_war.players()) {
        const Yield* yield = findIn(yields, player.legion());
        if (!yield) continue;
        // The income per second is cut to a whole number before the multiplication: 200.9 gives
        // 2000, not 2009.
        add(player, LegionMapResType::kFood, static_cast<int64_t>(yield->food) * kEvery);
        add(player, LegionMapResType::kCopper, static_cast<int64_t>(yield->coins) * kEvery);
    }
}

// The new owner gets the ore in a warehouse. A technology can protect a share of it. In a legion with players, the ore
// is in the players' stores: each loses the part that belongs to this warehouse. The players of the winning legion
// share the ore.
void LegionWarStores::plunder(msg::legioncity& city, int64_t loser) {
    const double hidden =
        techOf(city, LegionTechType::kReduceMineralPlunderRatio, LegionTechAttrType::kReduceMineralPlunderRadio);
    const auto prey = [hidden](double ore) { return static_cast<int64_t>(ore * (1 - hidden)); };
    // The city must already belong to the winner here, which is why the loser is passed
    // separately.
    const std::vector<WarFighter*> winners = m_war.playersOf(city.group_id()), losers = m_war.playersOf(loser);
    if (winners.empty() && losers.empty()) return;
    // The loser's limit no longer includes this warehouse, so its room is added again. With room
    // for 1000 here and 3000 elsewhere, a player with 2000 ore loses 2000 * 1000 / 4000 = 500, or
    // 400 if a fifth is protected.
    const double room = roomFor(city), all = room + static_cast<double>(maxOf(loser, LegionMapResType::kOre));
    int64_t ore = losers.empty() ? prey(static_cast<double>(city.ore_num())) : 0;
    for (WarFighter* player : losers) {
        const int64_t lost = all > 0 ? prey(static_cast<double>(player->own.ore()) * room / all) : 0;
        add(*player, LegionMapResType::kOre, -lost);
        if (lost > 0) player->announce("被夺走" + std::to_string(lost) + "矿石");
        ore += lost;
    }
    // Without players among the winners, the prey stays in the city as its own ore.
    city.set_ore_num(winners.empty() ? ore : 0);
    // The division drops the remainder, and each share is still subject to the ore limit, which
    // now includes the captured warehouse.
    for (WarFighter* player : winners) add(*player, LegionMapResType::kOre, ore / static_cast<int64_t>(winners.size()));
}
