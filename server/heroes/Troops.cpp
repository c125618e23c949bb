/*
 * Develops the troop types of a hero: training fills points, full points allow the next phase, and
 * the highest phase allows awakening. Each type has its own record in the hero, which troopOf()
 * adds when it is first needed. The phase of the led type is repeated in force_type_level, so code
 * that changes the led record must call setLed() afterwards. The requests pass through
 * needTroop(), which ties them to the barracks. armOf() and soldierPriceOf() derive the arm and
 * the soldier price from these records.
 */
#include <algorithm>
#include <map>
#include <numeric>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "platform/Random.h"
#include "proto/Hero.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/HeroWorth.h"
#include "territory/Buildings.h"
#include "war/OwnRealm.h"

// The troop types of heroes (兵种): training, phases and awakening.

namespace {

template <class List>
int sum(const List& list) {
    return std::accumulate(list.begin(), list.end(), 0);
}

// Returns the row of the troop's phase plus `more`. A level of 0 counts as phase 1, so `more` = 1
// then asks for phase 2.
Found<ArmConfig> rowOf(const msg::msgforcetype& troop, int more = 0) {
    return ArmConfig::of(troop.type(), std::max(troop.level(), 1) + more);
}

Found<ArmAwakePromoteConfig> awakeningOf(const msg::msghero& hero, const msg::msgforcetype& troop, int more = 0) {
    const int country = HeroConfig::find(hero.type_id())->country;
    return ArmAwakePromoteConfig::of(country, troop.type(), troop.awake_level() + more);
}

// Adds a record in phase 1 if the hero has none for this type, so even a lookup can change the
// hero.
msg::msgforcetype& troopOf(msg::msghero& hero, int type) {
    auto& troops = *hero.mutable_force_type_list();
    const auto known = std::ranges::find(troops, type, &msg::msgforcetype::type);
    if (known != troops.end()) return *known;
    msg::msgforcetype& troop = *troops.Add();
    troop.set_type(type);
    troop.set_level(1);
    return troop;
}

bool hasBarracks(Peer& peer, int type, int level) {
    return buildingLevel(peer, TerrBuildType::kBingYing, type) >= level;
}

// Returns a troop type of the hero. Refuses the request if the barracks haven't unlocked it.
msg::msgforcetype& needTroop(Peer& peer, msg::msghero& hero, int type) {
    const bool isKnown = type >= SoilderType::kShield && type <= SoilderType::kSapperCar;
    const auto first = isKnown ? ArmConfig::of(type, 1) : nullptr;
    // Checked before troopOf(), so that a refused request adds no record.
    if (!first || !hasBarracks(peer, type, first->barracks_level)) refuse(kConditionNotMet);
    return troopOf(hero, type);
}

void setLed(msg::msghero& hero, int type) {
    hero.set_force_type(type);
    hero.set_force_type_level(troopOf(hero, type).level());
}

// Each training adds one point to a random attribute that is below its maximum.
const Rule train([](Peer& peer, const msg::msgc10411& request, msg::msgs10411& reply) {
    msg::msgforcetype& troop = needTroop(peer, needHero(peer, request.card_id()), request.type());
    const ArmConfig& row = *rowOf(troop);
    auto& points = *troop.mutable_point_list();
    while (points.size() < static_cast<int>(row.arms_progress.size())) points.Add(0);
    // phase() keeps the points, so just the difference to the maxima of the present phase is
    // missing.
    int missing = sum(row.arms_progress) - sum(points);
    const int times = std::min(request.card_time(), missing);
    if (times < 1) refuse(kConditionNotMet);
    ItemCounts costs = row.train_cost;
    for (auto& [id, count] : costs) count *= times;
    refuseIf(spend(peer, costs));
    for (int i = 0; i < times; ++i) {
        int stat = 0;
        // Draws one of the missing points, so a stat with a larger gap is likelier. With gaps of
        // 2, 0 and 3, five points are missing; a draw of 3 becomes 1, 1 and then -2, which picks
        // the third stat. The gaps add up to at least the missing points, so the loop stops inside
        // the list.
        for (int64_t drawn = randomBetween(1, missing--);; ++stat) {
            drawn -= std::max<int64_t>(0, row.arms_progress[static_cast<size_t>(stat)] - points[stat]);
            if (drawn <= 0) break;
        }
        ++points[stat];
    }
    reply.mutable_point_list()->Assign(points.begin(), points.end());
    countMission(peer, ProgressType::kTroopsTrained, request.type(), times);
});

const Rule phase([](Peer& peer, const msg::msgc10412& request, msg::msgs10412&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = needTroop(peer, hero, request.type());
    const ArmConfig& row = *rowOf(troop);
    const auto next = rowOf(troop, 1);
    if (!next || sum(troop.point_list()) < sum(row.arms_progress) ||
        !hasBarracks(peer, troop.type(), next->barracks_level))
        refuse(kConditionNotMet);
    // The price stands in the row of the present phase, while the barracks level above comes from
    // the next one.
    refuseIf(spend(peer, row.progress_cost));
    troop.set_level(std::max(troop.level(), 1) + 1);
    if (hero.force_type() == troop.type()) setLed(hero, troop.type());
});

const Rule lead([](Peer& peer, const msg::msgc10413& request, msg::msgs10413& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const msg::msgforcetype& troop = needTroop(peer, hero, request.type());
    const auto awakening = awakeningOf(hero, troop);
    const int arm = request.awake_force_index(), arms = awakening ? static_cast<int>(awakening->unlock_arm.size()) : 0;
    // An arm of 0 leaves the choice open, and 1 is accepted even if no arm is unlocked yet.
    if (arm < 0 || arm > std::max(arms, 1)) refuse(kConditionNotMet);
    // Must run before setLed(), because it compares the request with the type led so far.
    if (Realm* realm = realmOf(peer)) realm->changeTroops(selfOf(peer), hero.id(), hero.force_type() != troop.type());
    // A choice of 0 keeps the index for the same type and becomes 1 when the type changes.
    if (arm > 0 || hero.force_type() != troop.type()) hero.set_awake_force_index(std::max(arm, 1));
    setLed(hero, troop.type());
    reply.set_awake_force_index(static_cast<int>(hero.awake_force_index()));
});

const Rule awaken([](Peer& peer, const msg::msgc10443& request, msg::msgs10443& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = needTroop(peer, hero, request.force_type());
    // The row of the present level holds the price and the barracks condition of the step; the
    // next row shows that there is such a step.
    const auto row = awakeningOf(hero, troop), next = awakeningOf(hero, troop, 1);
    if (!next || troop.level() < HeroUtil::kSoilderMaxPhase ||
        !hasBarracks(peer, troop.type(), row->unlock_condition.second))
        refuse(kConditionNotMet);
    refuseIf(spend(peer, row->lock_cost));
    troop.set_awake_level(next->level);
    // The arm index belongs to the led type, so awakening another one changes neither the index
    // nor the reply.
    if (hero.force_type() != troop.type()) return;
    hero.set_awake_force_index(std::max<int64_t>(hero.awake_force_index(), 1));
    reply.set_awake_force_index(static_cast<int>(hero.awake_force_index()));
});

const HeroReset troopCosts([](Peer&, const msg::msghero& hero) {
    std::map<int, int64_t> cost;
    for (const msg::msgforcetype& troop : hero.force_type_list()) {
        tableAdd(cost, HeroWorth::costOfTroop(troop.type(), troop.level(), sum(troop.point_list())));
        // Adds just the row of the present awakening level, not those of the levels before it.
        if (const auto awakening = awakeningOf(hero, troop)) tableAdd(cost, awakening->item_return);
    }
    return ItemCounts(cost.begin(), cost.end());
});

// Command for developers: sets the phase and the awakening of a troop type, and lets the hero lead it. An awakened
// troop has all training points of this phase, any other troop only those of the earlier phases.
const Command grown("troop", [](Peer& peer, int heroId, int type, int phase, int awakening) {
    const msg::msghero* hero = findIn(heroesOf(peer), heroId, &msg::msghero::type_id);
    const auto row = ArmConfig::of(type, phase);
    if (!hero || !row || awakening < 0 || awakening > HeroUtil::kSoilderAwakeMaxPhase) refuse(kNoCommand);
    // If there is no earlier phase, a troop that isn't awakened gets 0 points for each attribute.
    const auto before = ArmConfig::of(type, phase - 1);
    changeHero(peer, hero->id(), [&](msg::msghero& changed) {
        msg::msgforcetype& record = troopOf(changed, type);
        record.set_level(phase);
        record.set_awake_level(awakening);
        record.clear_point_list();
        for (size_t i = 0; i < row->arms_progress.size(); ++i)
            record.add_point_list(awakening > 0 ? row->arms_progress[i] : before ? before->arms_progress[i] : 0);
        setLed(changed, type);
    });
});

}  // namespace

// Returns the awakened arm that the hero leads, or null if he has no record of the led type, if
// there is no awakening row or if the index lies beyond the unlocked arms. The index starts at 1,
// and 0 counts as 1. The range must be checked because lead() stores 1 even for a troop without
// unlocked arms.
Found<ArmDetailsConfig> armOf(const msg::msghero& hero) {
    const auto* troop = findIn(hero.force_type_list(), hero.force_type(), &msg::msgforcetype::type);
    const auto awakening = troop ? awakeningOf(hero, *troop) : nullptr;
    const auto chosen = static_cast<size_t>(std::max<int64_t>(hero.awake_force_index(), 1) - 1);
    const bool isThere = awakening && chosen < awakening->unlock_arm.size();
    return isThere ? ArmDetailsConfig::find(awakening->unlock_arm[chosen]) : nullptr;
}

// The price of the awakened arm goes first, then that of the phase, which is raised to at least 1.
// A hero without a record of the led type costs 1.
int soldierPriceOf(const msg::msghero& hero) {
    if (const auto arm = armOf(hero)) return arm->arm_cost;
    const auto* troop = findIn(hero.force_type_list(), hero.force_type(), &msg::msgforcetype::type);
    return troop ? std::max(1, rowOf(*troop)->arms_cost) : 1;
}
