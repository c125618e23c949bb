/*
 * Turns the events of a siege into lasting effects: a duel tires heroes and earns points, and a
 * capture resets the city and may pass the capital to another legion. Tiredness is kept in two
 * parallel lists in the player's own data, which duels raise, the passing minutes lower and the
 * strength factor reads. The owner of the capital is stored on capture and read for the same
 * factor. The rest answers requests to look at sieges and reports, and sets the rules for where
 * troops may march and how slowly.
 */
#include <algorithm>
#include <cmath>
#include <ranges>

#include "Tables.h"
#include "activities/Missions.h"
#include "war/LegionWarRules.h"

// Sieges in the legion war, tired heroes, and the targets of the computer.

namespace {

constexpr int kCapital = 149;          // row of LegionCityConfig
constexpr int64_t kTownsmen = 180000;  // inhabitants of a city; those who capture it get points for them

// Sends the player his own data, such as formations, stores and points.
void sendOwn(const WarFighter& self) {
    msg::msgs13023 push;
    *push.mutable_geren() = self.own;
    self.send(push);
}
}  // namespace

void LegionWar::onDuel(Troop& attacker, Troop& guard, const City&, const Duel& duel) {
    for (const Troop* troop : {&attacker, &guard}) {
        if (WarFighter* player = playerOf(*troop)) tire(*player, *troop, 1);
    }
    // Unlike kTroopsBeaten below, this progress counts for the attacker alone.
    if (const WarFighter* player = playerOf(attacker)) player->count(ProgressType::kLegionWarTroops, 0, duel.killed);
    // The duel's numbers are seen from the attacker's side, so they are swapped for the guard.
    // With killed = 300 and lost = 120, the attacker is entered with 300 kills and 120 losses, the
    // guard with 120 kills and 300 losses.
    for (const auto& [troop, killed, lost] :
         {std::tuple(&attacker, duel.killed, duel.lost), std::tuple(&guard, duel.lost, duel.killed)}) {
        points.add(troop->role_id(), LegionIntegralType::kLegionKill, killed);
        points.add(troop->role_id(), LegionIntegralType::kLegionDamage, lost);
        countFor(*troop, ProgressType::kTroopsBeaten, killed);
    }
}

// The city must already belong to the winner here, because group_id is read as the legion that
// gets the points. The former owner comes in as `loser`.
void LegionWar::onCapture(City& city, int64_t loser) {
    const int64_t legionId = city.group_id();
    if (city.build_type() == static_cast<int>(LegionBuildType::kWarehouse)) stores.plunder(city, loser);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    // The wait for the next free garrison unit starts anew, so an overdue time doesn't give the
    // winner a unit at once.
    city.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    points.addToLegion(legionId, LegionPoints::kForCity);
    // The troops in the guard list share the points equally. With 7 troops, each gets 180000 / 7 =
    // 25714, and the remainder is dropped. An empty list skips the loop, so nothing is divided by
    // zero.
    for (const int64_t winner : city.guard_troop_list())
        points.add(m_troops.at(winner).role_id(), LegionIntegralType::kLegionKill,
                   kTownsmen / city.guard_troop_list_size());
    strategies.endAt(city.city_id());
    if (city.city_id() != kCapital) return;
    for (const WarFighter* player : allPlayersOf(legionId)) player->count(ProgressType::kCapitalSeized, kCapital, 1);
    setCapitalOwner(legionId);
}

void LegionWar::setCapitalOwner(int64_t legionId) {
    // vigourOf compares legions with this field, so the bonus moves to the new owner at once.
    m_capitalOwner = legionId;
    msg::msgs13070 push;
    push.set_owner_group_id(legionId);
    sendToAll(push);
}

// Each fight makes a player's heroes more tired, and tired heroes fight worse.
void LegionWar::tire(WarFighter& self, const Troop& troop, int stacks) {
    auto& types = *self.own.mutable_debuff_card_type_list();
    auto& counts = *self.own.mutable_debuff_count_list();
    for (const msg::legioncard& card : troop.card_list()) {
        // The lists are parallel: counts[i] belongs to the hero types[i]. For a hero who isn't
        // listed yet, `place` equals the size, and adding one entry to both lists makes that index
        // valid.
        const int place = static_cast<int>(std::ranges::find(types, card.card_type()) - types.begin());
        if (place == types.size()) {
            types.Add(card.card_type());
            counts.Add(0);
        }
        counts[place] = std::max<int64_t>(0, counts[place] + stacks);
    }
    sendOwn(self);
}

// Each minute, the heroes who are neither in a siege nor on a march with soldiers become a little less tired.
void LegionWar::rest() {
    constexpr int kEvery = 60;
    if (now() < m_nextRest) return;
    // Counted from now, so a late call takes off one point and doesn't catch up on missed minutes.
    m_nextRest = now() + kEvery;
    for (auto& [id, player] : m_players) {
        bool isNew = false;
        for (int i = 0; i < player.own.debuff_card_type_list_size(); ++i) {
            const auto isAfield = [&, hero = player.own.debuff_card_type_list(i)](int64_t index) {
                const Troop* troop = team(player, index);
                return troop && (isIn(*troop, LegionTroopState::kMarch) || isIn(*troop, LegionTroopState::kBattle)) &&
                       std::ranges::count(troop->card_list(), hero, &msg::legioncard::card_type) > 0;
            };
            // Heroes at 0 are skipped, which keeps the count from going negative and avoids a
            // message without news. Teams are numbered from 1, and iota leaves out its end, hence
            // max_count + 1.
            if (player.own.debuff_count_list(i) == 0 ||
                std::ranges::any_of(std::views::iota(int64_t{1}, player.own.max_count() + 1), isAfield))
                continue;
            player.own.set_debuff_count_list(i, player.own.debuff_count_list(i) - 1);
            isNew = true;
        }
        if (isNew) sendOwn(player);
    }
}

// The most tired hero decides, not the sum: heroes with 3, 7 and 0 points make 7. Heroes without
// an entry count as rested.
int64_t LegionWar::tirednessOf(const WarFighter& self, const Troop& troop) {
    int64_t max = 0;
    for (int i = 0; i < self.own.debuff_card_type_list_size(); ++i) {
        const int64_t tired = self.own.debuff_card_type_list(i);
        if (std::ranges::count(troop.card_list(), tired, &msg::legioncard::card_type) > 0)
            max = std::max(max, self.own.debuff_count_list(i));
    }
    return max;
}

// Returns a factor for the strength of a troop. Tired heroes reduce it, and the legion that owns the capital gets a
// bonus.
double LegionWar::vigourOf(const Troop& troop) {
    // Each point costs 2%: 7 points give 0.86, and from 20 points on the factor stays at 0.6.
    constexpr double kEach = 0.02, kMin = 0.6;
    const int64_t legion = legionOf(troop);
    // Without `legion > 0`, troops of no legion would get the bonus while the owner is 0.
    const double morale = 1 + (legion > 0 && legion == m_capitalOwner ? numberOf("legion_war_capital_morale") : 0);
    const WarFighter* player = playerOf(troop);
    if (!player) return morale;
    return morale * std::max(kMin, 1 - kEach * static_cast<double>(tirednessOf(*player, troop)));
}

// --- reports

void LegionWar::watchSiege(WarFighter&, const msg::msgc13022& request, msg::msgs13022& reply) {
    const auto city = m_cities.find(static_cast<int>(request.city_id()));
    if (city == m_cities.end()) refuse(kNoWay);
    for (const int64_t id : city->second.attack_troop_list()) describeTroop(id, *reply.add_attack_troop_list());
    for (const int64_t id : guardsOf(city->second)) describeTroop(id, *reply.add_guard_troop_list());
}

void LegionWar::listBattles(WarFighter&, const msg::msgc13026&, msg::msgs13026& reply) {
    for (const msg::legionbattle& report : m_reports) *reply.add_report_list() = report;
}

void LegionWar::watchFight(WarFighter&, const msg::msgc10305& request, msg::msgs10305& reply) {
    *reply.mutable_report() = needReport(request.report_id());
}

// --- the computer

// Among the cities that it may attack, the computer prefers main cities and those where the war box can appear.
size_t LegionWar::appealOf(const City& city) const {
    // A city that is great for both reasons still gets 6, not more.
    constexpr size_t kOfGreat = 6;
    const auto id = static_cast<int>(city.city_id());
    const bool isGreat = isMainCity(id) || std::ranges::count(LegionWarBoxConfig::of(roomConfig(), 1)->city_id, id) > 0;
    return isGreat ? kOfGreat : 1;
}

// The two strategies work on opposite ends: kBaGua stops troops from leaving its city,
// kKongChengJi stops them from entering. Main cities open only when isDecisive() is true.
bool LegionWar::mayMarch(const City& from, const City& to) {
    const bool isOpen = !isAtPeace(to) && (!isMainCity(to.city_id()) || isDecisive());
    return isOpen && !strategies.holds(LegionStrategyType::kBaGua, from.city_id()) &&
           !strategies.holds(LegionStrategyType::kKongChengJi, to.city_id());
}

// A factor where 1 means no change; the plan's argument is added to it, so 0.5 would give 1.5.
double LegionWar::slownessTo(const City& city) const {
    const bool isHeld = strategies.holds(LegionStrategyType::kHuanBing, city.city_id());
    return isHeld ? 1 + LegionWarStrategies::planArg(LegionStrategyType::kHuanBing) : 1;
}

namespace {

const LegionWarView views[]{&LegionWar::watchSiege, &LegionWar::listBattles, &LegionWar::watchFight};

}  // namespace
