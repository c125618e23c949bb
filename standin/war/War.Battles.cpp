/*
 * Works out what a duel or a capture brings the player and the legions, how stratagems hinder
 * troops, and where a march may go. onDuel() adds tiredness through tire() to two lists in m_own,
 * and vigourOf() reads the same lists to weaken the player's troops. Ambushes cut a troop's men,
 * while other stratagems close a city or slow the way to it. The methods for watching fill their
 * replies from the war's cities and reports.
 */
#include <algorithm>
#include <cmath>

#include "Tables.h"
#include "activities/Missions.h"
#include "war/War.h"

// Sieges, and what the computer's legions do.

namespace {

constexpr int kCapital = 149;
constexpr int64_t kPointsForCity = 500;

}  // namespace

// Men in ambush wait for the first who come.
void War::meetAmbush(Troop& troop, int64_t cityId) {
    for (msg::legionjunce& effect : m_effects) {
        const bool isAmbush = effect.type() == static_cast<int>(LegionStrategyType::kFuBing) &&
                              effect.city_id() == cityId && effect.hold_endtime() > now();
        // effect_times counts the troops an ambush has already struck; once it reaches the
        // stratagem's limit, the ambush is passed over.
        if (!isAmbush || effect.effect_times() >= planArg(LegionStrategyType::kFuBing, 1)) continue;
        effect.set_effect_times(effect.effect_times() + 1);
        // Several ambushes in one city strike the same troop in turn, each taking its share of
        // what is left. With a share of 0.25 and two of them, 1000 men become 750 and then 562, as
        // fractions are dropped.
        const double left = 1 - planArg(LegionStrategyType::kFuBing);
        for (msg::legioncard& card : *troop.mutable_card_list())
            card.set_hp(static_cast<int64_t>(static_cast<double>(card.hp()) * left));
    }
}

// The duel's numbers are the attacker's: killed is what the guard lost. For a guarding player they
// are therefore swapped: with 300 killed and 120 lost, he is credited with 120 kills and 300
// damage. kLegionWarTroops is counted for attacks alone.
void War::onDuel(Troop& attacker, Troop& guard, const City&, const Duel& duel) {
    for (const Troop* troop : {&attacker, &guard}) {
        if (troop->role_id() == m_office.playerId()) tire(*troop, 1);
    }
    if (attacker.role_id() == m_office.playerId()) {
        credit(LegionIntegralType::kLegionKill, duel.killed);
        m_office.count(Deed::kLegionWarTroops, 0, duel.killed);
        m_office.count(Deed::kTroopsBeaten, 0, duel.killed);
        credit(LegionIntegralType::kLegionDamage, duel.lost);
    } else if (guard.role_id() == m_office.playerId()) {
        credit(LegionIntegralType::kLegionKill, duel.lost);
        m_office.count(Deed::kTroopsBeaten, 0, duel.lost);
        credit(LegionIntegralType::kLegionDamage, duel.killed);
    }
}

void War::onCapture(City& land, int64_t legionId) {
    land.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    land.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    const auto legion = m_legions.find(legionId);
    // An id that isn't among the legions gets no points, but what follows for the capital still
    // happens.
    if (legion != m_legions.end()) {
        legion->second.set_group_jifen(legion->second.group_jifen() + kPointsForCity);
        msg::msgs13030 push;
        push.set_group_id(legionId);
        push.set_jifen(legion->second.group_jifen());
        m_office.send(push);
    }
    if (land.city_id() != kCapital) return;
    if (legionId == m_own.group_id()) m_office.count(Deed::kCapitalSeized, kCapital, 1);
    m_capitalOwner = legionId;
    msg::msgs13070 push;
    push.set_owner_group_id(legionId);
    m_office.send(push);
}

// Each fight tires the heroes; who is tired fights worse.
void War::tire(const Troop& troop, int stacks) {
    // The lists run in parallel: counts[i] belongs to types[i], so a new type must be added to
    // both at once.
    auto& types = *m_own.mutable_debuff_card_type_list();
    auto& counts = *m_own.mutable_debuff_count_list();
    for (const msg::legioncard& card : troop.card_list()) {
        const int place = static_cast<int>(std::ranges::find(types, card.card_type()) - types.begin());
        // A search without a match ends at size(), which is just the index of the entry added
        // here.
        if (place == types.size()) {
            types.Add(card.card_type());
            counts.Add(0);
        }
        // Negative stacks give rest, and the floor keeps a count of 3 with -5 at 0.
        counts[place] = std::max<int64_t>(0, counts[place] + stacks);
    }
    tellOwn();
}

// The most tired hero decides for the whole troop, not the sum or the average. Counts of 3 and 10
// give 1 - 0.02 * 10 = 0.8; from 20 on it stays at 0.6. Other troops get 1, as tiredness is
// recorded for the player's heroes alone.
double War::vigourOf(const Troop& troop) const {
    constexpr double kEach = 0.02, kLeast = 0.6;
    if (troop.role_id() != m_office.playerId()) return 1;
    int64_t most = 0;
    for (int i = 0; i < m_own.debuff_card_type_list_size(); ++i) {
        if (std::ranges::count(troop.card_list(), m_own.debuff_card_type_list(i), &msg::legioncard::card_type) > 0)
            most = std::max(most, m_own.debuff_count_list(i));
    }
    return std::max(kLeast, 1 - kEach * static_cast<double>(most));
}

// --- to be watched

void War::watchSiege(const msg::msgc13022& request, msg::msgs13022& reply) {
    const auto land = m_cities.find(static_cast<int>(request.city_id()));
    if (land == m_cities.end()) refuse(kNoWay);
    for (const int64_t id : land->second.attack_troop_list()) describeTroop(id, *reply.add_attack_troop_list());
    for (const int64_t id : guardsOf(land->second)) describeTroop(id, *reply.add_guard_troop_list());
}

void War::listBattles(const msg::msgc13026&, msg::msgs13026& reply) {
    for (const msg::legionbattle& report : m_reports) *reply.add_report_list() = report;
}

void War::watchFight(const msg::msgc10305& request, msg::msgs10305& reply) {
    *reply.mutable_report() = needReport(request.report_id());
}

// --- the computer

bool War::mayMarch(const City& from, const City& to) const {
    // A city without a legion is open even before the fighting. One that is held opens with the
    // fighting, and a held main city not until the war is decisive as well.
    const bool isOpen = to.group_id() == 0 || (isFighting() && (!isMainCity(to.city_id()) || isDecisive()));
    // One stratagem is looked up at the start and the other at the goal: the first keeps troops
    // from leaving, the second from coming.
    return isOpen && !holds(LegionStrategyType::kBaGua, from.city_id()) &&
           !holds(LegionStrategyType::kKongChengJi, to.city_id());
}

double War::slownessTo(const City& city) const {
    const bool isHeld = holds(LegionStrategyType::kHuanBing, city.city_id());
    // The stratagem's number is added to 1, so 0.5 gives 1.5.
    return isHeld ? 1 + planArg(LegionStrategyType::kHuanBing) : 1;
}
