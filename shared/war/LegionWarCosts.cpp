/*
 * Turns coefficients from ArgConfig and the shares of active legion strategies into the prices and
 * times of the legion war. marchCosts() gives rates that aren't rounded; MarchCosts applies them
 * to the length of a way and rounds there. The other functions return whole numbers, and the
 * prices go through priceOf(). No state is kept here, so each call reads its coefficients again.
 */
#include "shared/war/LegionWarCosts.h"

#include <algorithm>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Util/Number.h"
#include "shared/war/LegionMapTables.h"

namespace {

double numberOf(const char* name) { return ArgConfig::getNumber(name); }
int64_t priceOf(int64_t amount, const char* priceOfOne) {
    return Number::ceilOrFloor(static_cast<double>(amount) * numberOf(priceOfOne), true);
}
// Returns the share by which an active legion strategy changes a price or time. Returns 0 if it isn't active.
double effectOf(bool isActive, LegionStrategyType type) {
    // A missing row or an empty `arg` counts as a share of 0, so the factors in marchCosts()
    // become 1 and change nothing.
    const auto row = isActive ? LegionWarPlanConfig::find(static_cast<int>(type)) : nullptr;
    return row && !row->arg.empty() ? row->arg.front() : 0;
}

}  // namespace

MarchCosts LegionWarCosts::marchCosts(const March& march) {
    const MarchSteps steps{numberOf("legion_war_owner_city_distance"), numberOf("legion_war_enemy_city_distance")};
    if (march.isOre)
        return {steps, numberOf("legion_war_mineral_time_coefficient"),
                numberOf("legion_war_mineral_food_coefficient")};
    const double time = march.isOpened ? numberOf("legion_war_plan_time_coefficient")
                                       : numberOf("legion_war_march_time_coefficient"),
                 food = march.isOpened ? numberOf("legion_war_plan_food_coefficient")
                                       : numberOf("legion_war_march_food_coefficient"),
                 phase = march.isDecisive ? numberOf("legion_war_decisive_victory_march_proportion") : 1;
    // The strategies multiply instead of adding up: shares of 0.5 for hurrying and 0.2 for
    // delaying would give 0.5 * 1.2 = 0.6 of the time.
    return {steps,
            time * (1 - effectOf(march.isHurried, LegionStrategyType::kQuanJunChuJi)) *
                (1 + effectOf(march.isDelayed, LegionStrategyType::kHuanBing)) * phase,
            food * (1 - effectOf(march.isFrugal, LegionStrategyType::kPoFu))};
}

int64_t LegionWarCosts::maxOre(int64_t maxSoldiers) {
    const double each = numberOf("legion_war_troops_change_mineral_coefficient");
    return Number::ceilOrFloor(static_cast<double>(maxSoldiers) * each, false);
}
int64_t LegionWarCosts::orePrice(int64_t ore) { return priceOf(ore, "legion_war_mineral_coin_coefficient"); }

int64_t LegionWarCosts::refillPrice(int64_t soldiers, int priceOfSoldier) {
    // Rounds once, for the hero's total: 3 soldiers at 5 each and a coefficient of 0.5 would cost
    // 8, not 3 * 3 = 9.
    return priceOf(soldiers * priceOfSoldier, "legion_war_mending_coin_coefficient");
}
int64_t LegionWarCosts::refillRecruits(int64_t soldiers) {
    return priceOf(soldiers, "legion_war_mending_troops_coefficient");
}
int64_t LegionWarCosts::refillTime(int64_t soldiers, double speed, bool isDecisive) {
    const auto least = static_cast<int64_t>(numberOf("legion_war_min_mending_time"));
    // The minimum comes after the factor of the decisive phase, so that phase can't shorten a
    // refill below it.
    return std::max(soldiersTime(soldiers, speed, isDecisive), least);
}
int64_t LegionWarCosts::soldiersTime(int64_t soldiers, double speed, bool isDecisive) {
    const double phase = isDecisive ? numberOf("legion_war_decisive_victory_mending_proportion") : 1;
    // A speed below 1 counts as 1, which also prevents a division by zero.
    return Number::ceilOrFloor(static_cast<double>(soldiers) / std::max(speed, 1.0) * phase, true);
}

int64_t LegionWarCosts::guardPrice(int64_t seconds) { return priceOf(seconds, "legion_war_city_npc_coefficient"); }
int64_t LegionWarCosts::strategyPrice(int64_t seconds) { return priceOf(seconds, "legion_war_clean_cd_coefficient"); }
