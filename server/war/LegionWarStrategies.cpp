/*
 * Carries out the legion strategies, for players on request and for legions without players by a
 * timer. Both ways check the target with fits and store lasting results with addEffect, which
 * tells all players; only a player's use costs bags, stock and a pause. The effects in m_effects
 * are timed entries for one city and one legion, and holds and holdsFor answer whether one is
 * active. The tick handles due effects first, then the computer's strategies, then the new bags.
 */
#include "war/LegionWarStrategies.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "Tables.h"
#include "shared/war/LegionWarCosts.h"
#include "shared/war/StrategyRules.h"
#include "war/LegionWarRules.h"

namespace {

// The bags belong to the legion, so all its players hear of a change. The stock of a strategy is
// personal and goes to its owner alone.
void sendBags(const LegionWar& war, const msg::legiongroup& legion) {
    msg::msgs13067 push;
    push.set_trick_value(legion.trick_value());
    war.tell(legion.group_id(), push);
}
void sendStock(const WarFighter& self, const msg::legionjuncetype& plan) {
    msg::msgs13032 push;
    *push.mutable_junce() = plan;
    self.send(push);
}

}  // namespace

// The computer's first strategies wait for the beginning of the fight, while the time for the
// first bags counts from the start of the war.
LegionWarStrategies::LegionWarStrategies(LegionWar& war)
    : m_war(war), m_nextPlan(war.fightTime()), m_nextBags(war.startTime() + argOf("legion_war_silkbag_add")) {}

void LegionWarStrategies::tick() {
    constexpr int kUseEvery = 420;
    tickEffects();
    if (now() >= m_nextPlan) {
        m_nextPlan = now() + kUseEvery;
        for (const auto& [id, legion] : m_war.legions()) {
            if (m_war.hasPlayer(id)) useAgainst(id);
        }
    }
    if (now() >= m_nextBags) {
        const auto [seconds, bags] = ArgConfig::getPairs("legion_war_silkbag_add").at(0);
        // Keeps to a fixed rhythm from the start of the war even if a tick is late. With 300
        // seconds and a tick at 610, the next bags come after 300 - 10 = 290 seconds, at 900.
        // Missed rounds aren't made up.
        m_nextBags = now() + seconds - (now() - m_war.startTime()) % seconds;
        for (const auto& [id, legion] : m_war.legions()) addBags(id, bags);
    }
}

// All conditions are tested before the first change, so a refused request costs nothing. The code
// relies on refuse not returning: the lines after the first check use row and plan without testing
// them again.
void LegionWarStrategies::use(WarFighter& self, const msg::msgc13028& request, msg::msgs13028&) {
    const auto row = LegionWarPlanConfig::find(request.type());
    const auto plan = std::ranges::find(*self.own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    if (!row || plan == self.own.mutable_junce_list()->end() ||
        !m_war.cities().contains(static_cast<int>(request.city_id())))
        refuse(kNoWay);
    refuseIf(m_war.checkPost(self, row->use_power));
    if (now() < m_war.startTime() + row->can_use_time) refuse(kBeforeFight);
    if (plan->count() <= 0) refuse(kUsedUp);
    if (plan->cd_endtime() > now()) refuse(kConditionNotMet);
    const msg::legioncity& target = m_war.city(request.city_id());
    const auto type = static_cast<LegionStrategyType>(request.type());
    if (!fits(type, self.legion(), target)) refuse(kWrongCity);
    // The strategies 全军出击 and 破釜沉舟 affect the whole legion, whatever the city is. Marches to a city can't be
    // delayed twice at the same time.
    const bool isForAll = type == LegionStrategyType::kQuanJunChuJi || type == LegionStrategyType::kPoFu;
    const bool isDelay = type == LegionStrategyType::kHuanBing;
    // A strategy for the whole legion is looked up by legion, a delay by city, whichever legion
    // caused it.
    if ((isForAll && holdsFor(type, self.legion())) || (isDelay && holds(type, request.city_id()))) refuse(kHoldsStill);
    const auto isTired = [&](int64_t index) {
        const msg::legiontroop* troop = m_war.team(self, index);
        return troop && m_war.tirednessOf(self, *troop) > 0;
    };
    // Refused if no team is tired, so that bags and stock aren't spent without a result. Teams
    // count from 1, and an index without a team is skipped.
    if (type == LegionStrategyType::kYiGuZuoQi &&
        std::ranges::none_of(std::views::iota(int64_t{1}, self.own.max_count() + 1), isTired))
        refuse(kNotTired);
    msg::legiongroup& legion = m_war.legion(self.legion());
    if (legion.trick_value() < row->cost) refuse(kNoBags);

    // From here on nothing is refused. The legion pays the bags, while the count and the pause
    // belong to the player's own plan.
    legion.set_trick_value(legion.trick_value() - row->cost);
    plan->set_count(plan->count() - 1);
    plan->set_use_count(plan->use_count() + 1);
    plan->set_cd_endtime(now() + row->cd_time);
    sendBags(m_war, legion);
    sendStock(self, *plan);

    if (isDelay) delayMarches(request.city_id());

    // Removes an older effect of the same type at this city, and kPoZhen also breaks kBaGua there.
    // This must come before addEffect, or the new effect would match the test and end at once.
    endEffects([&](const msg::legionjunce& effect) {
        const bool isBroken = request.type() == static_cast<int>(LegionStrategyType::kPoZhen) &&
                              effect.type() == static_cast<int>(LegionStrategyType::kBaGua);
        return effect.city_id() == request.city_id() && (effect.type() == request.type() || isBroken);
    });
    if (request.type() == static_cast<int>(LegionStrategyType::kYiGuZuoQi)) {
        for (int64_t index = 1; index <= self.own.max_count(); ++index) {
            // A negative amount takes tiredness away: an arg of 20 becomes -20.
            if (const msg::legiontroop* troop = m_war.team(self, index))
                m_war.tire(self, *troop, -static_cast<int>(row->arg[0]));
        }
    }
    // Strategies without a hold_time have done their work by now and leave no entry.
    if (row->hold_time > 0)
        addEffect(static_cast<LegionStrategyType>(request.type()), self.legion(), request.city_id());
}

void LegionWarStrategies::endPause(WarFighter& self, const msg::msgc13029& request, msg::msgs13029&) {
    const auto plan = std::ranges::find(*self.own.mutable_junce_list(), request.type(), &msg::legionjuncetype::type);
    // Without a running pause there is nothing to buy, so the price is always worked out for at
    // least one second.
    if (plan == self.own.mutable_junce_list()->end() || plan->cd_endtime() <= now()) refuse(kConditionNotMet);
    // The payment comes first; if it fails, the pause remains.
    refuseIf(self.pay(Item::diamond, LegionWarCosts::strategyPrice(plan->cd_endtime() - now())));
    plan->set_cd_endtime(0);
    sendStock(self, *plan);
}

// The type needs a row in the table and the index must exist in its arg list, as neither is
// checked here.
double LegionWarStrategies::planArg(LegionStrategyType type, size_t index) {
    return LegionWarPlanConfig::find(static_cast<int>(type))->arg[index];
}

// Compares the end time itself, because an effect that has run out stays in the list until the
// next tick removes it.
bool LegionWarStrategies::holds(LegionStrategyType type, int64_t cityId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.city_id() == cityId && effect.hold_endtime() > now();
    });
}

bool LegionWarStrategies::holdsFor(LegionStrategyType type, int64_t legionId) const {
    return std::ranges::any_of(m_effects, [&](const msg::legionjunce& effect) {
        return effect.type() == static_cast<int>(type) && effect.group_id() == legionId &&
               effect.hold_endtime() > now();
    });
}

// --- effects

bool LegionWarStrategies::fits(LegionStrategyType plan, int64_t legionId, const msg::legioncity& target) const {
    // Gathers the facts about the target from the view of legionId and leaves the decision to
    // getStrategyRefusal. Players and the computer share this check, so the same target rules bind
    // both.
    const auto id = static_cast<int>(target.city_id());
    const auto isOwn = [&](int city) { return m_war.city(city).group_id() == legionId; };
    const auto isNear = [&](const auto& city) {
        return isOwn(city.first) &&
               m_war.distance(city.first, id, legionId, {}, true) <= planArg(LegionStrategyType::kQiangXi);
    };
    // The distances are needed for kQiangXi alone; for other plans the first condition fails and
    // the search over the cities is skipped.
    const bool reaches = plan == LegionStrategyType::kQiangXi && std::ranges::any_of(m_war.cities(), isNear);
    // Used for othersBeside, which counts the neighbours of other owners, neutral ones included,
    // and the target itself unless it is own. With four neighbours, one of them own, that is 3 for
    // an own target and 4 for another.
    const auto ownBeside = std::ranges::count_if(m_war.citiesBeside(id), isOwn);
    return !getStrategyRefusal(
        {.isOwn = isOwn(id),
         .isNeutral = target.group_id() == 0,
         .isFighting = target.state() == static_cast<int>(LegionCityState::kFighting),
         .isProtected = m_war.isAtPeace(target),
         .isImprisoned = holds(LegionStrategyType::kBaGua, id),
         .isUsed = holds(plan, id),
         .ownNear = reaches,
         .othersBeside = static_cast<int>(std::ssize(m_war.citiesBeside(id)) - ownBeside + !isOwn(id))},
        plan);
}

// Doesn't look for an equal effect at the city. The callers do that first: use ends the old one,
// and useAgainst drops plans that still hold there.
void LegionWarStrategies::addEffect(LegionStrategyType type, int64_t legionId, int64_t cityId) {
    msg::legionjunce& effect = m_effects.emplace_back();
    effect.set_id(m_war.nextId());
    effect.set_type(static_cast<int>(type));
    effect.set_group_id(legionId);
    effect.set_city_id(cityId);
    effect.set_hold_endtime(now() + LegionWarPlanConfig::find(static_cast<int>(type))->hold_time);
    msg::msgs13027 push;
    *push.add_update_entry_list() = effect;
    m_war.sendToAll(push);
}

// The test sees each effect once, and a match is copied into the message before it is erased. All
// removals go out in one message, or none if nothing matched.
void LegionWarStrategies::endEffects(const std::function<bool(const msg::legionjunce&)>& test) {
    msg::msgs13027 push;
    std::erase_if(m_effects, [&](const msg::legionjunce& effect) {
        if (!test(effect)) return false;
        *push.add_del_entry_list() = effect;
        return true;
    });
    if (push.del_entry_list_size() > 0) m_war.sendToAll(push);
}

// Clears the city of effects from all legions, not just those of its owner.
void LegionWarStrategies::endAt(int64_t cityId) {
    endEffects([cityId](const msg::legionjunce& effect) { return effect.city_id() == cityId; });
}

void LegionWarStrategies::tickEffects() {
    constexpr int kHungerEvery = 60;
    for (msg::legionjunce& effect : m_effects) {
        // effect_times marks a fire that has already burned, so each burns once.
        if (effect.type() != static_cast<int>(LegionStrategyType::kTuCheng) || effect.effect_times() > 0) continue;
        const LegionWarPlanConfig& row = *LegionWarPlanConfig::find(effect.type());
        const auto burnsFor = static_cast<int64_t>(planArg(LegionStrategyType::kTuCheng, 1));
        // The start isn't stored but derived from the end. With a hold_time of 600 and an end at
        // 5000, the fire began at 4400; if burnsFor is 60, it burns at 4460.
        if (now() < effect.hold_endtime() - row.hold_time + burnsFor) continue;
        effect.set_effect_times(1);
        burn(effect);
    }
    // Must follow the loop above: a fire whose burning time and end both passed since the last
    // tick still burns before it is removed.
    endEffects([](const msg::legionjunce& effect) { return effect.hold_endtime() <= now(); });

    if (now() < m_nextHunger) return;
    // One timer serves all effects of this kind, so the first loss can come anywhere from at once
    // to a minute after the strategy begins.
    m_nextHunger = now() + kHungerEvery;
    for (const msg::legionjunce& effect : m_effects) {
        if (effect.type() != static_cast<int>(LegionStrategyType::kBaGua)) continue;
        // An arg of 0.1 leaves 0.9 of the health each time: 1000 becomes 900, then 810.
        const double left = 1 - planArg(LegionStrategyType::kBaGua);
        for (const int64_t guard : m_war.guardsOf(m_war.city(effect.city_id()))) thin(m_war.troop(guard), left);
    }
}

// The strategy 天火屠城 destroys troops of enemy lords: the besiegers of an own city, or the guards of an enemy's city.
// The table limits their number. The units of a city's garrison (城防军) and neutral guards survive.
void LegionWarStrategies::burn(const msg::legionjunce& fire) {
    const msg::legioncity& city = m_war.city(fire.city_id());
    const auto& besiegers = city.attack_troop_list();
    // The ids are copied, so disbanding troops below doesn't disturb the list that the loop walks
    // through.
    std::vector<int64_t> enemies = city.group_id() == fire.group_id()
                                       ? std::vector<int64_t>(besiegers.begin(), besiegers.end())
                                       : m_war.guardsOf(city);
    // Filters before the limit is applied, so that troops which survive anyway don't use up
    // places.
    std::erase_if(enemies, [this](int64_t troop) {
        return m_war.troop(troop).type() != static_cast<int>(LegionTroopType::kRoleTroop);
    });
    const auto max = static_cast<size_t>(planArg(LegionStrategyType::kTuCheng));
    if (enemies.size() > max) enemies.resize(max);
    for (const int64_t troop : enemies) m_war.disband(m_war.troop(troop));
}

void LegionWarStrategies::thin(const msg::legiontroop& troop, double left) {
    // Rounds down, so a card with 1 hp drops to 0 at any loss. The lower bound of 0 keeps hp from
    // turning negative if the table asks for more than the whole.
    for (msg::legioncard& card : *m_war.change(troop).mutable_card_list())
        card.set_hp(static_cast<int64_t>(static_cast<double>(card.hp()) * std::max(left, 0.0)));
}

// Each active ambush at the city hits the troop once, until it has struck as often as its second
// arg allows; several ambushes multiply their losses. Legions aren't compared here, so the caller
// decides whose troops are hit.
void LegionWarStrategies::ambush(const msg::legiontroop& troop, int64_t cityId) {
    for (msg::legionjunce& effect : m_effects) {
        const bool isAmbush = effect.type() == static_cast<int>(LegionStrategyType::kFuBing) &&
                              effect.city_id() == cityId && effect.hold_endtime() > now();
        if (!isAmbush || effect.effect_times() >= planArg(LegionStrategyType::kFuBing, 1)) continue;
        effect.set_effect_times(effect.effect_times() + 1);
        thin(troop, 1 - planArg(LegionStrategyType::kFuBing));
    }
}

// Delays the marches of enemies that are already on their way to the city. While the strategy 缓兵之计 is active there,
// new marches of enemies are slower from the beginning.
void LegionWarStrategies::delayMarches(int64_t cityId) {
    for (const auto& [id, march] : m_war.marches()) {
        if (march.to_city() != cityId || march.group_id() == m_war.city(cityId).group_id()) continue;
        // Only the time still left is stretched: with 100 seconds to go and an arg of 0.5, the
        // march arrives 50 seconds later. The change is final and isn't undone when the effect
        // ends.
        const auto left = static_cast<double>(march.endtime() - now());
        m_war.changeMarch(id).set_endtime(march.endtime() +
                                          std::llround(left * planArg(LegionStrategyType::kHuanBing)));
    }
}

// --- silk bags, and the strategies of the computer

void LegionWarStrategies::addBags(int64_t legionId, int64_t bags) {
    msg::legiongroup& legion = m_war.legion(legionId);
    const auto max = static_cast<int64_t>(ArgConfig::getNumber("legion_war_silkbag_initial_max", 1));
    // Bags above the maximum are kept but don't grow: with a maximum of 10, 9 plus 3 gives 10,
    // while 12 stays 12.
    legion.set_trick_value(std::max(legion.trick_value(), std::min(legion.trick_value() + bags, max)));
    sendBags(m_war, legion);
}

// A neighbouring legion without players uses a legion strategy (军策) against this legion. The strategy locks players'
// troops in their city, or it delays or prevents attacks on a city of the neighbour.
void LegionWarStrategies::useAgainst(int64_t legionId) {
    struct Plan {
        LegionStrategyType type;
        int64_t legion, city;
    };
    std::vector<Plan> plans;
    // Collects a candidate for each pair of neighbouring cities. A city that borders on several
    // cities of the legion appears several times and is more likely to be drawn.
    for (const auto& [id, city] : m_war.cities()) {
        if (city.group_id() == 0 || m_war.hasPlayer(city.group_id())) continue;
        for (const int beside : m_war.citiesBeside(id)) {
            if (m_war.ownerOf(beside) != legionId) continue;
            plans.push_back({LegionStrategyType::kHuanBing, city.group_id(), id});
            plans.push_back({LegionStrategyType::kKongChengJi, city.group_id(), id});
            // kBaGua is aimed at the legion's own city, and only if a player's troop stands guard
            // there. The other two are aimed at the neighbour's city.
            const auto& guards = m_war.city(beside).guard_troop_list();
            if (std::ranges::any_of(guards, [this](int64_t troop) { return m_war.playerOf(m_war.troop(troop)); }))
                plans.push_back({LegionStrategyType::kBaGua, city.group_id(), beside});
        }
    }
    std::erase_if(plans, [this](const Plan& plan) {
        const LegionWarPlanConfig& row = *LegionWarPlanConfig::find(static_cast<int>(plan.type));
        return now() < m_war.startTime() + row.can_use_time || holds(plan.type, plan.city) ||
               !fits(plan.type, plan.legion, m_war.city(plan.city));
    });
    // Must come before the draw, since the remainder by a size of zero is undefined.
    if (plans.empty()) return;
    const Plan& plan = plans[m_war.random()() % plans.size()];
    // As in use, marches under way are delayed directly, as the effect added next doesn't change
    // their end time.
    if (plan.type == LegionStrategyType::kHuanBing) delayMarches(plan.city);
    addEffect(plan.type, plan.legion, plan.city);
    m_war.announce(legionId, m_war.armyName(plan.legion) + "在" + m_war.cityName(plan.city) + "施用" +
                                 LegionWarPlanConfig::find(static_cast<int>(plan.type))->name);
}

namespace {

// Connects the two requests to their handlers, and names the part of the war on which they run.
const LegionWarAct acts[]{{&LegionWar::strategies, &LegionWarStrategies::use},
                          {&LegionWar::strategies, &LegionWarStrategies::endPause}};

}  // namespace
