#include <algorithm>
#include <cmath>

#include "Missions.h"
#include "Tables.h"
#include "war/War.h"

// Sieges, and what the computer's legions do.

namespace {

constexpr int kBattleTime = 60, kDuelTime = 20, kCapital = 149;
constexpr int64_t kPointsForCity = 500;

// The role is null for a garrison's men.
FightSide sideOf(const msg::legiontroop& troop, const msg::legionrole* role, const std::string& legion,
                 double strength) {
    FightSide side{.id = troop.role_id(), .name = "城防军", .level = 30, .icon = 1};
    if (role) {
        side.name = role->base().name();
        side.icon = static_cast<int>(role->base().icon());
        side.notes["group_name"] = legion;
    }
    for (const msg::legioncard& card : troop.card_list()) {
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

// What is left of a troop after a fight.
void keep(msg::legiontroop& troop, const msg::msgfightplayer& side, bool hasWon) {
    const double share = hasWon && side.force_num_init() > 0
                             ? static_cast<double>(side.force_num_result()) / static_cast<double>(side.force_num_init())
                             : 0;
    for (msg::legioncard& card : *troop.mutable_card_list())
        card.set_hp(static_cast<int64_t>(std::ceil(static_cast<double>(card.hp()) * share)));
}

}  // namespace

std::vector<int64_t> War::guardsOf(const City& city) const {
    std::vector<int64_t> guards(city.guard_troop_list().begin(), city.guard_troop_list().end());
    for (const msg::chengfang& unit : city.cf_list()) guards.push_back(unit.troop_id());
    return guards;
}

void War::besiege(Troop& troop, City& city) {
    // Men in ambush wait for the first who come.
    for (msg::legionjunce& effect : m_effects) {
        const bool isAmbush = effect.type() == static_cast<int>(LegionStrategyType::kFuBing) &&
                              effect.city_id() == city.city_id() && effect.hold_endtime() > now();
        if (!isAmbush || effect.effect_times() >= planArg(LegionStrategyType::kFuBing, 1)) continue;
        effect.set_effect_times(effect.effect_times() + 1);
        const double left = 1 - planArg(LegionStrategyType::kFuBing);
        for (msg::legioncard& card : *troop.mutable_card_list())
            card.set_hp(static_cast<int64_t>(static_cast<double>(card.hp()) * left));
    }
    change(troop).set_city_id(city.city_id());
    troop.set_state(static_cast<int>(LegionTroopState::kBattle));
    city.add_attack_troop_list(troop.id());
    if (guardsOf(city).empty()) return decide(city);
    const int id = static_cast<int>(city.city_id());
    if (!m_battles.try_emplace(id, Battle{now(), now() + kDuelTime, now() + kBattleTime, {}}).second) return;
    city.set_state(static_cast<int>(LegionCityState::kFighting));
    for (const int64_t guard : guardsOf(city))
        change(m_troops.at(guard)).set_state(static_cast<int>(LegionTroopState::kBattle));
}

// One against one. Who has fallen stays among the others until the battle is over.
bool War::fightOn(const City& land, Battle& battle) {
    const auto standing = [this](const auto& ids) {
        const auto id = std::ranges::find_if(ids, [this](int64_t troop) { return soldiersOf(m_troops.at(troop)) > 0; });
        return id == ids.end() ? nullptr : &m_troops.at(*id);
    };
    const std::vector<int64_t> guards = guardsOf(land);
    Troop *attacker = standing(land.attack_troop_list()), *guard = standing(guards);
    if (!attacker || !guard) return false;
    duel(*attacker, *guard, land);
    *battle.report.add_report_list() = summaryOf(m_fights.rbegin()->second);
    return true;
}

void War::decide(City& land) {
    const auto found = m_battles.extract(static_cast<int>(land.city_id()));
    Battle battle = found.empty() ? Battle{.start = now()} : found.mapped();
    msg::legionbattle& report = battle.report;
    change(land).set_state(static_cast<int>(LegionCityState::kNormal));
    const int64_t owner = land.group_id();
    const int64_t attackers = land.attack_troop_list_size() > 0 ? legionOf(m_troops.at(land.attack_troop_list(0))) : 0;
    while (fightOn(land, battle)) {
    }
    std::vector<int64_t> troops = guardsOf(land);
    troops.insert(troops.end(), land.attack_troop_list().begin(), land.attack_troop_list().end());
    for (const int64_t id : troops) {
        if (soldiersOf(m_troops.at(id)) > 0) continue;
        auto& units = *land.mutable_cf_list();
        const auto unit = std::ranges::find(units, id, &msg::chengfang::troop_id);
        if (unit != units.end()) units.erase(unit);
        disband(m_troops.at(id));
    }
    if (land.attack_troop_list_size() > 0) capture(land, legionOf(m_troops.at(land.attack_troop_list(0))));
    for (const int64_t guard : guardsOf(land)) {
        Troop& troop = m_troops.at(guard);
        if (troop.state() == static_cast<int>(LegionTroopState::kBattle))
            change(troop).set_state(static_cast<int>(LegionTroopState::kDefensive));
    }
    if (report.report_list_size() == 0) return;
    const auto nameOf = [this](int64_t legion) {
        const auto found = m_legions.find(legion);
        return found == m_legions.end() ? std::string("守军") : found->second.group_name();
    };
    report.set_city_id(static_cast<int>(land.city_id()));
    report.set_start_time(static_cast<int>(battle.start));
    report.set_origin_group(nameOf(attackers));
    report.set_now_group(nameOf(owner));
    report.set_count(report.report_list_size());
    m_reports.insert(m_reports.begin(), report);
}

void War::duel(Troop& attacker, Troop& guard, const City& city) {
    const int64_t attackers = soldiersOf(attacker), guards = soldiersOf(guard);
    // Soldiers decide more than heroes do.
    const double share = static_cast<double>(attackers) / static_cast<double>(std::max<int64_t>(attackers + guards, 1));
    const auto side = [this](const Troop& troop, double part) {
        const msg::legionrole* role = roleOf(troop.role_id());
        FightSide made =
            sideOf(troop, role, role ? m_legions.at(role->group_id()).group_name() : "", 4 * part * vigourOf(troop));
        for (size_t i = 0; troop.role_id() == m_office.playerId() && i < made.heroes.size(); ++i) {
            FightHero& hero = made.heroes[i];
            const auto card = std::ranges::find(troop.card_list(), hero.heroId, &msg::legioncard::card_type);
            const std::optional<WarHero> known = m_office.hero(card->id());
            if (!known) continue;
            FightHero own = known->fighter;
            own.pos = hero.pos;
            own.hp = hero.hp;
            own.strength = hero.strength;
            hero = own;
        }
        return made;
    };
    msg::MSGReport report =
        m_office.fight(side(attacker, share), side(guard, 1 - share), static_cast<int>(city.city_id()));
    for (const Troop* troop : {&attacker, &guard}) {
        if (troop->role_id() == m_office.playerId()) tire(*troop, 1);
    }
    const bool hasWon = report.state() == 1;
    keep(change(attacker), report.attack(), hasWon);
    keep(change(guard), report.defence(), !hasWon);
    m_fights[report.id()] = report;
    const int64_t lost = attackers - soldiersOf(attacker), killed = guards - soldiersOf(guard);
    if (attacker.role_id() == m_office.playerId()) {
        credit(LegionIntegralType::kLegionKill, killed);
        m_office.count(Deed::kLegionWarTroops, 0, killed);
        m_office.count(Deed::kTroopsBeaten, 0, killed);
        credit(LegionIntegralType::kLegionDamage, lost);
    } else if (guard.role_id() == m_office.playerId()) {
        credit(LegionIntegralType::kLegionKill, lost);
        m_office.count(Deed::kTroopsBeaten, 0, lost);
        credit(LegionIntegralType::kLegionDamage, killed);
    }
}

void War::capture(City& land, int64_t legionId) {
    const int64_t loser = land.group_id();
    std::vector<int64_t> winners(land.attack_troop_list().begin(), land.attack_troop_list().end());
    // Who refills there loses his soldiers, and who helps to build goes home.
    std::vector<int64_t> others(land.fill_force_troop_list().begin(), land.fill_force_troop_list().end());
    for (const msg::techspeedtroop& helper : land.troop_list()) others.push_back(helper.troop_id());
    for (const int64_t id : others) disband(m_troops.at(id));
    change(land).set_group_id(legionId);
    land.clear_attack_troop_list();
    land.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    land.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    for (const int64_t id : winners) {
        if (legionOf(m_troops.at(id)) == legionId)
            station(m_troops.at(id), land.city_id());
        else
            disband(m_troops.at(id));
    }
    const auto legion = m_legions.find(legionId);
    if (legion != m_legions.end()) {
        legion->second.set_group_jifen(legion->second.group_jifen() + kPointsForCity);
        msg::msgs13030 push;
        push.set_group_id(legionId);
        push.set_jifen(legion->second.group_jifen());
        m_office.send(push);
    }
    if (legionId == m_own.group_id()) m_office.count(Deed::kCitySeized, 0, 1);
    if (land.city_id() == kCapital) {
        if (legionId == m_own.group_id()) m_office.count(Deed::kCapitalSeized, kCapital, 1);
        m_capitalOwner = legionId;
        msg::msgs13070 push;
        push.set_owner_group_id(legionId);
        m_office.send(push);
    }
    const auto beaten = m_legions.find(loser);
    if (loser != legionId && beaten != m_legions.end() && beaten->second.main_city() == land.city_id()) putOut(loser);
}

// Each fight tires the heroes; who is tired fights worse.
void War::tire(const Troop& troop, int stacks) {
    auto& types = *m_own.mutable_debuff_card_type_list();
    auto& counts = *m_own.mutable_debuff_count_list();
    for (const msg::legioncard& card : troop.card_list()) {
        const int place = static_cast<int>(std::ranges::find(types, card.card_type()) - types.begin());
        if (place == types.size()) {
            types.Add(card.card_type());
            counts.Add(0);
        }
        counts[place] = std::max<int64_t>(0, counts[place] + stacks);
    }
    tellOwn();
}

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
    const auto add = [this](int64_t id, msg::fight_troop_info& out) {
        const Troop& troop = m_troops.at(id);
        *out.mutable_troop() = troop;
        out.mutable_role_info()->set_name("城防军");
        out.mutable_role_info()->set_icon(1);
        if (const msg::legionrole* role = roleOf(troop.role_id())) {
            *out.mutable_role_info() = role->base();
            out.set_group_name(m_legions.at(role->group_id()).group_name());
        }
    };
    for (const int64_t id : land->second.attack_troop_list()) add(id, *reply.add_attack_troop_list());
    for (const int64_t id : guardsOf(land->second)) add(id, *reply.add_guard_troop_list());
}

void War::listBattles(const msg::msgc13026&, msg::msgs13026& reply) {
    for (const msg::legionbattle& report : m_reports) *reply.add_report_list() = report;
}

void War::watchFight(const msg::msgc10305& request, msg::msgs10305& reply) {
    constexpr int kNoReport = 10301;
    const auto report = m_fights.find(request.report_id());
    if (report == m_fights.end()) refuse(kNoReport);
    *reply.mutable_report() = report->second;
}

// --- the computer

void War::marchOfComputer(int from, int to) {
    const int64_t legion = m_cities.at(from).group_id();
    std::vector<int64_t> roles;
    for (const msg::legionrole& role : m_legions.at(legion).role_list()) {
        if (role.base().id() != m_office.playerId()) roles.push_back(role.base().id());
    }
    if (roles.empty()) return;
    const int64_t soldiers = 2000 + static_cast<int64_t>(m_random() % 3000);
    const int64_t id = makeTroop(LegionTroopType::kRoleTroop, roles[m_random() % roles.size()], from, soldiers);
    constexpr double kOnTheWay = 60;
    const double slower = holds(LegionStrategyType::kHuanBing, to) ? 1 + planArg(LegionStrategyType::kHuanBing) : 1;
    sendMarch(m_troops.at(id), from, to, LegionTransType::kHp, soldiers, std::lround(kOnTheWay * slower));
}

void War::attack(int cityId) {
    for (const int from : m_roads.at(cityId)) {
        const int64_t enemy = m_cities.at(from).group_id();
        if (enemy == 0 || enemy == m_own.group_id()) continue;
        marchOfComputer(from, cityId);
        return tellChanges();
    }
    // No enemy is near: one has crossed the land by night.
    const auto enemy =
        std::ranges::find_if(m_legions, [&](const auto& entry) { return entry.first != m_own.group_id(); });
    if (enemy == m_legions.end()) return;
    marchOfComputer(static_cast<int>(enemy->second.main_city()), cityId);
    tellChanges();
}

// Every legion but the player's takes a neighbour now and then. His own is attacked seldom enough to answer.
void War::tickComputer() {
    constexpr int kEvery = 12, kAttackEvery = 150;
    constexpr size_t kMostMarches = 12;
    std::vector<int> due;
    for (auto& [id, battle] : m_battles) {
        if (battle.end <= now()) {
            due.push_back(id);
        } else if (battle.next <= now()) {
            fightOn(m_cities.at(id), battle);
            battle.next += kDuelTime;
        }
    }
    for (const int id : due) decide(m_cities.at(id));
    if (now() < m_nextMove || m_marches.size() >= kMostMarches) return;
    m_nextMove = now() + kEvery;
    std::vector<std::pair<int, int>> moves;
    for (const auto& [id, land] : m_cities) {
        if (!m_legions.contains(land.group_id()) || holds(LegionStrategyType::kBaGua, id)) continue;
        for (const int next : m_roads.at(id)) {
            const City& goal = m_cities.at(next);
            const bool isOwn = goal.group_id() == land.group_id();
            const bool isPlayers = goal.group_id() == m_own.group_id();
            const bool isMain =
                std::ranges::any_of(m_legions, [next](const auto& entry) { return entry.second.main_city() == next; });
            const bool isOpen = goal.group_id() == 0 || (isFighting() && (!isMain || isDecisive()));
            if (isOwn || !isOpen || holds(LegionStrategyType::kKongChengJi, next)) continue;
            if (!isPlayers || now() >= m_nextAttack) moves.emplace_back(id, next);
        }
    }
    if (moves.empty()) return;
    const auto [from, to] = moves[m_random() % moves.size()];
    if (m_cities.at(to).group_id() == m_own.group_id()) m_nextAttack = now() + kAttackEvery;
    marchOfComputer(from, to);
}
