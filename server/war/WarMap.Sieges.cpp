/*
 * Runs a siege from the arrival of a troop to the change of the city's owner. besiege() enters the
 * attacker and opens a battle, tickSieges() lets duels happen at intervals, and decide() fights
 * out the rest and either calls capture() or leaves the city to its guards. Soldiers live in the
 * cards of the troops, which duel() lowers after each fight. capture() can call besiege() again
 * for rival attackers, so a battle must have left m_battles before it is decided.
 */
#include <algorithm>
#include <cmath>

#include "Util/FindIn.h"
#include "war/WarMap.h"

// The sieges of cities. The troops of both sides fight duels, until one side has no soldiers left.

namespace {

// In seconds. A siege that starts at 0 has duels at about 20 and 40; at 60 decide() fights the
// remaining ones without a pause.
constexpr int kBattleTime = 60, kDuelTime = 20;

// `role` is null for neutral guards and for the units of a city's garrison (城防军).
FightSide sideOf(const msg::legiontroop& troop, const msg::legionrole* role, const std::string& legion,
                 double strength) {
    const std::optional<Lord> lord = findLord(troop.role_id());
    FightSide side{.id = troop.role_id(), .name = "城防军", .level = lord ? lord->level : 30, .icon = 1};
    if (role) {
        side.name = role->base().name();
        side.icon = static_cast<int>(role->base().icon());
        side.notes["group_name"] = legion;
    }
    for (const msg::legioncard& card : troop.card_list()) {
        // A hero without soldiers stays in the troop's cards but takes no part in the fight.
        if (card.hp() <= 0) continue;
        side.heroes.push_back({.heroId = static_cast<int>(card.card_type()),
                               .pos = static_cast<int>(card.pos()),
                               .level = static_cast<int>(card.level()),
                               .star = static_cast<int>(card.star()),
                               .hp = card.hp(),
                               .strength = strength});
    }
    return side;
}

// Removes the soldiers that a troop has lost in a fight.
void keep(msg::legiontroop& troop, const msg::msgfightplayer& side, bool hasWon) {
    // The loser's share is 0 whatever the report counts, so each duel wipes out one of its two
    // troops. The loop in decide() relies on this to end.
    const double share = hasWon && side.force_num_init() > 0
                             ? static_cast<double>(side.force_num_result()) / static_cast<double>(side.force_num_init())
                             : 0;
    double soldiers = 0;
    int64_t given = 0;  // the sum so far, so that the total isn't rounded differently from the report
    for (msg::legioncard& card : *troop.mutable_card_list()) {
        soldiers += static_cast<double>(card.hp()) * share;
        // Each card gets the rounded running sum less what was given before. Three cards of 3 with
        // a share of 0.5 become 2, 1 and 2, which is 5, the rounded 4.5; rounding each card alone
        // would make 6.
        card.set_hp(std::llround(soldiers) - given);
        given += card.hp();
    }
}

}  // namespace

// Returns a copy, so callers may disband guards while they loop over it. The garrison's units come
// last, which makes nextOf() pick them last.
std::vector<int64_t> WarMap::guardsOf(const City& city) const {
    std::vector<int64_t> guards(city.guard_troop_list().begin(), city.guard_troop_list().end());
    for (const msg::chengfang& unit : city.cf_list()) guards.push_back(unit.troop_id());
    return guards;
}

void WarMap::besiege(Troop& troop, City& city) {
    change(troop).set_city_id(city.city_id());
    setState(troop, LegionTroopState::kBattle);
    city.add_attack_troop_list(troop.id());
    // The attacker must be in the list by now, because decide() reads the winner from there. A
    // city without guards falls at once.
    if (guardsOf(city).empty()) return decide(city);
    const int id = static_cast<int>(city.city_id());
    const Battle battle{
        .start = now(), .next = now() + kDuelTime, .end = now() + kBattleTime, .attackers = legionOf(troop)};
    // If a battle is already going on here, the newcomer only joins the list and the clock isn't
    // restarted.
    if (!m_battles.try_emplace(id, battle).second) return;
    onSiege(city);
    city.set_state(static_cast<int>(LegionCityState::kFighting));
    for (const int64_t guardId : guardsOf(city)) {
        Troop& guard = m_troops.at(guardId);
        // Brings the heroes of players' guards up to date before the first duel; renewed() returns
        // other troops unchanged.
        change(guard) = renewed(guard);
        setState(guard, LegionTroopState::kBattle);
    }
}

// Troops fight in the order of their arrival, and the units of a city's garrison (城防军) fight last. But the troops of
// players in the same legion take turns: the one with the largest share of its soldiers left fights next.
WarMap::Troop* WarMap::nextOf(const std::vector<int64_t>& troops) {
    const auto left = [](const Troop& troop) {
        int64_t max = 0;
        for (const msg::legioncard& card : troop.card_list()) max += card.max_hp();
        return static_cast<double>(soldiersOf(troop)) / static_cast<double>(max);
    };
    Troop* next = nullptr;
    for (const int64_t id : troops) {
        Troop& troop = m_troops.at(id);
        if (soldiersOf(troop) == 0) continue;
        // `next` is the best choice so far and starts as the first troop with soldiers, so only
        // troops of that one's legion can replace it. A formation with 2000 of 2500 soldiers goes
        // before one with 3000 of 6000. Equal shares keep the order of arrival.
        const bool takesTurns = next && playerOf(*next) && playerOf(troop) && legionOf(*next) == legionOf(troop);
        if (!next || (takesTurns && left(troop) > left(*next))) next = &troop;
    }
    return next;
}

// One troop of each side fights. Defeated troops remain in the city's lists until the siege is over.
bool WarMap::fightNextDuel(const City& city, Battle& battle) {
    Troop *attacker = nextOf({city.attack_troop_list().begin(), city.attack_troop_list().end()}),
          *guard = nextOf(guardsOf(city));
    if (!attacker || !guard) return false;
    // duel() stores its report in m_fights, and the next line takes the last entry there. This
    // needs the id of a new report to sort after the older ones.
    duel(*attacker, *guard, city);
    *battle.report.add_report_list() = summaryOf(m_fights.rbegin()->second);
    return true;
}

void WarMap::tickSieges() {
    // Collected first, because decide() removes battles from m_battles and can add new ones, which
    // would disturb the loop above.
    std::vector<int> due;
    for (auto& [id, battle] : m_battles) {
        if (battle.end <= now()) {
            due.push_back(id);
        } else if (battle.next <= now()) {
            // Counted from the planned time and not from now(), so that a late tick doesn't delay
            // the duels after it.
            battle.next += kDuelTime;
            fightNextDuel(m_cities.at(id), battle);
        }
    }
    for (const int id : due) decide(m_cities.at(id));
}

void WarMap::decide(City& city) {
    // Taken out before anything else, so that besiege() can open a new battle for this city from
    // within capture(). A city that fell without a fight has no battle, and an empty one stands
    // in.
    const auto found = m_battles.extract(static_cast<int>(city.city_id()));
    Battle battle = found.empty() ? Battle{.start = now()} : found.mapped();
    if (battle.attackers == 0 && city.attack_troop_list_size() > 0)
        battle.attackers = legionOf(m_troops.at(city.attack_troop_list(0)));
    msg::legionbattle& report = battle.report;
    change(city).set_state(static_cast<int>(LegionCityState::kNormal));
    // Kept for the announcement and the report, because capture() changes the owner.
    const int64_t owner = city.group_id();
    while (fightNextDuel(city, battle)) {
    }
    std::vector<int64_t> troops = guardsOf(city);
    troops.insert(troops.end(), city.attack_troop_list().begin(), city.attack_troop_list().end());
    // Fallen troops must leave the lists before the check below: whoever is still in the attack
    // list has soldiers, and so the attackers have won.
    for (const int64_t id : troops) {
        if (soldiersOf(m_troops.at(id)) > 0) continue;
        announceFall(m_troops.at(id), city.city_id());
        disband(m_troops.at(id));
    }
    if (city.attack_troop_list_size() > 0) {
        capture(city, legionOf(m_troops.at(city.attack_troop_list(0))));
    } else {
        announce(owner, cityName(city.city_id()) + "击退了" + armyName(battle.attackers));
        for (const int64_t guard : guardsOf(city)) {
            Troop& troop = m_troops.at(guard);
            if (isIn(troop, LegionTroopState::kBattle)) setState(change(troop), LegionTroopState::kDefensive);
        }
    }
    // Without a duel, as in a city that had no guards, there is nothing to report.
    if (report.report_list_size() == 0) return;
    const auto nameOf = [this](int64_t legion) { return legion > 0 ? legionName(legion) : "守军"; };
    report.set_city_id(static_cast<int>(city.city_id()));
    report.set_start_time(static_cast<int>(battle.start));
    report.set_origin_group(nameOf(battle.attackers));
    report.set_now_group(nameOf(owner));
    report.set_count(report.report_list_size());
    m_reports.insert(m_reports.begin(), report);
}

void WarMap::duel(Troop& attacker, Troop& guard, const City& city) {
    const int64_t attackers = soldiersOf(attacker), guards = soldiersOf(guard);
    // The strength of each side depends on its share of all soldiers in this duel.
    const double share = static_cast<double>(attackers) / static_cast<double>(std::max<int64_t>(attackers + guards, 1));
    const auto side = [this](const Troop& troop, double part) {
        const msg::legionrole* role = roleOf(troop.role_id());
        // The factor 4 gives equal sides a strength of 2 each. With 3000 against 1000 soldiers the
        // shares are 0.75 and 0.25, so the strengths are 3 and 1, each times vigour and the
        // soldier factor.
        FightSide made = sideOf(troop, role, role ? m_legions.at(role->group_id()).group_name() : "",
                                4 * part * vigourOf(troop) * getSoldierFactor());
        const WarFighter* player = playerOf(troop);
        const std::optional<FightSide> army = player ? std::nullopt : armyOf(troop);
        for (FightHero& hero : made.heroes) {
            const FightHero* known = army ? findIn(army->heroes, hero.heroId, &FightHero::heroId) : nullptr;
            std::optional<WarHero> own;
            if (player)
                own = player->hero(mustExist(findIn(troop.card_list(), hero.heroId, &msg::legioncard::card_type)).id());
            if (own) known = &own->fighter;
            if (!known) continue;
            // The known hero replaces the plain one from sideOf(), but place and soldiers come
            // from the card, since they are what this war has left of him. A hero that is found
            // nowhere fights with the card's values.
            FightHero fighter = *known;
            fighter.pos = hero.pos;
            fighter.hp = hero.hp;
            fighter.strength *= hero.strength;
            hero = fighter;
        }
        if (player) player->addTeamBonuses(made);
        if (army) made.drumLevel = army->drumLevel;
        return made;
    };
    msg::MSGReport report = fight(side(attacker, share), side(guard, 1 - share),
                                  {.cityId = static_cast<int>(city.city_id()), .type = static_cast<int>(reportType())});
    const bool hasWon = report.state() == 1;
    Duel result{.reportId = report.id(), .hasWon = hasWon, .attacker = attacker, .guard = guard};
    keep(change(attacker), report.attack(), hasWon);
    keep(change(guard), report.defence(), !hasWon);
    m_fights[report.id()] = report;
    result.lost = attackers - soldiersOf(attacker);
    result.killed = guards - soldiersOf(guard);
    onDuel(attacker, guard, city, result);
}

void WarMap::capture(City& city, int64_t legionId) {
    const int64_t loser = city.group_id();
    // Copied because the city's attack list is cleared below, while its troops are still needed.
    std::vector<int64_t> winners(city.attack_troop_list().begin(), city.attack_troop_list().end());
    // Disbands the troops that are being refilled here, and those that help with construction.
    std::vector<int64_t> busy(city.fill_force_troop_list().begin(), city.fill_force_troop_list().end());
    for (const msg::techspeedtroop& helper : city.troop_list()) busy.push_back(helper.troop_id());
    // Announced before disbanding, which deletes troops that don't belong to players.
    for (const int64_t id : city.fill_force_troop_list()) announceFall(m_troops.at(id), city.city_id());
    for (const int64_t id : busy) disband(m_troops.at(id));
    // Must come before eliminate(), which makes the loser's remaining cities neutral and would
    // otherwise take this one too.
    change(city).set_group_id(legionId);
    city.clear_attack_troop_list();
    // Puts the new owner's troops first and keeps the order of arrival in both groups. `others` is
    // the rest.
    const auto others =
        std::ranges::stable_partition(winners, [&](int64_t id) { return legionOf(m_troops.at(id)) == legionId; });
    if (loser != legionId) {
        for (const int64_t legion : {loser, legionId})
            announce(legion, armyName(legionId) + "攻占了" + cityName(city.city_id()));
    }
    for (auto id = winners.begin(); id != others.begin(); ++id) {
        station(m_troops.at(*id), city.city_id());
        if (loser != legionId) announceTeam(m_troops.at(*id), "攻占" + cityName(city.city_id()));
    }
    onCapture(city, loser);
    // A neutral city has the loser 0, which isn't expected in m_legions. Losing its main city ends
    // the war for a legion, but not if it only keeps its own city.
    const auto beaten = m_legions.find(loser);
    if (loser != legionId && beaten != m_legions.end() && beaten->second.main_city() == city.city_id())
        eliminate(loser);
    // Troops of other legions that attacked the same city go on fighting, now against its new owner.
    for (const int64_t id : others) besiege(m_troops.at(id), city);
}

// --- reports

void WarMap::describeTroop(int64_t id, msg::fight_troop_info& out) const {
    const Troop& troop = m_troops.at(id);
    *out.mutable_troop() = troop;
    // Name and icon for troops without a role; the role's whole record replaces them below.
    out.mutable_role_info()->set_name("城防军");
    out.mutable_role_info()->set_icon(1);
    if (const msg::legionrole* role = roleOf(troop.role_id())) {
        *out.mutable_role_info() = role->base();
        out.set_group_name(legionName(role->group_id()));
    }
}

const msg::MSGReport& WarMap::needReport(int64_t id) const {
    const auto report = m_fights.find(id);
    // refuse() must not return here, because the next line reads through the iterator.
    if (report == m_fights.end()) refuse(kNoReport);
    return report->second;
}
