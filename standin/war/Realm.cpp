/*
 * Sets up a realm, looks things up in it, tells the client what has changed and decides how it
 * ends. The constructor makes all towns with guards, settles the lords in them and then binds
 * those who belong together; each step needs the one before. Afterwards tick drives the realm: it
 * runs the separate clocks in a fixed order and closes with tellChanges, which sends what the
 * others have marked in the sets of new lords, towns and marches. What goes out about towns and
 * lords passes through seen, which hides what the player may not know.
 */
#include "war/Realm.h"

#include <algorithm>
#include <numeric>

#include "Hero/HeroUtil.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "World/CityConfig.h"
#include "activities/Missions.h"
#include "legion/Legions.h"

namespace {

constexpr int kMainTownLevel = 3;
constexpr double kFirstFood = 20000, kFirstCopper = 12000;

// Who guards what is nobody's.
constexpr int kGuards[] = {10073, 10063, 10117, 10163, 10164, 10107};

}  // namespace

// ---------------------------------------------------------------- the beginning

Realm::Realm(WarOffice& office, Setup setup) : m_office(office), m_setup(std::move(setup)) {
    m_lastIncome = now();
    m_startTime = m_setup.startTime > 0 ? m_setup.startTime : now();
    m_fightTime = m_startTime + argOf("match_protect_time");
    m_food = kFirstFood + static_cast<double>(m_setup.food);
    m_copper = kFirstCopper + static_cast<double>(m_setup.copper);
    // The setup must name at least one lord, because makeTown takes the guards' strength from the
    // first.
    for (const CityConfig& row : CityConfig::rows()) makeTown(row.id, row.begin_level);
    std::vector<int> others;
    for (const auto& [id, town] : m_towns) {
        if (std::ranges::count(m_setup.towns, id) == 0) others.push_back(id);
    }
    std::ranges::shuffle(others, m_random);
    // The first lords get the towns the setup lists, in order, and the rest draw from the shuffled
    // others. If these run out, at throws.
    for (size_t i = 0; i < m_setup.lords.size(); ++i)
        settle(m_setup.lords[i], i < m_setup.towns.size() ? m_setup.towns[i] : others.at(i));
    // A tie needs both lords on the map, so none is bound before all are settled.
    for (const auto& [id, relation] : m_setup.ties) bind(id, relation);
    for (const auto& [vassal, master] : m_setup.vassals) bind(*lord(master), *lord(vassal));
    // Settling has marked lords and towns as changed; enter sends them all anyway.
    m_newTowns.clear();
    m_newLords.clear();
}

bool Realm::isOnTodaysMap() const {
    const auto isTown = [this](const CityConfig& row) { return m_towns.contains(row.id); };
    // Equal numbers and every row found mean that both sets of towns are the same, with none left
    // over on either side.
    return m_towns.size() == CityConfig::rows().size() && std::ranges::all_of(CityConfig::rows(), isTown) &&
           !m_lords.empty();
}

void Realm::makeTown(int id, int level) {
    Town& made = m_towns[id];
    made.set_city_id(id);
    made.set_level(level);
    msg::msgbuilding& mansion = *made.add_building_list();
    mansion.set_pos(kMainBuild);
    mansion.set_level(level);
    mansion.set_building_type(static_cast<int>(BuildType::kGovernment));
    // Weaker than whoever comes with six heroes.
    const int guards = level + 1, strength = std::max(1, m_setup.lords.front().level * (level + 1) / 6);
    garrison(made, 0, {kGuards, kGuards + guards}, strength, 1);
}

void Realm::settle(const Lord& who, int at) {
    LordOnMap& role = m_lords.emplace_back();
    role.set_id(who.id);
    role.set_name(who.name);
    role.set_icon(who.icon);
    role.set_level(who.level);
    role.set_index(static_cast<int>(m_lords.size()));
    role.set_main_city(at);
    role.set_cur_rank_level(who.tier);
    role.set_server_id(1);
    // Whoever is settled first is taken for the player and gets his skins, so he has to lead the
    // setup's list.
    const bool isPlayer = m_lords.size() == 1;
    role.set_city_skin(isPlayer ? m_setup.citySkin : 1);
    role.set_mount_skin(isPlayer ? m_setup.marchSkin : 1);
    if (const LegionState* legion = legionOf(who.id)) {
        role.set_group_id(legion->id);
        role.set_group_name(legion->name);
    }
    Town& home = m_towns.at(at);
    // A home that began at level 1 is lifted to 3, while one at 5 stays. The mansion, first in the
    // list, must show the same level as the town.
    home.set_level(std::max(home.level(), kMainTownLevel));
    home.mutable_building_list(0)->set_level(home.level());
    for (const BuildType type : {BuildType::kDwelling, BuildType::kFarmland, BuildType::kMarket}) {
        msg::msgbuilding& building = *home.add_building_list();
        // The type's number serves as the position too, which puts the three on different plots.
        building.set_pos(static_cast<int>(type));
        building.set_level(1);
        building.set_building_type(static_cast<int>(type));
    }
    home.clear_army_list();
    // This must come before garrisonPlayer: it enters the player's reserve with 0, which the
    // garrison then replaces.
    changeOwner(home, who.id);
    if (who.id != player()) return garrison(home, who.id, who.heroes(), who.level, 1);
    garrisonPlayer(home);
}

void Realm::garrison(Town& at, int64_t owner, const std::vector<int>& heroes, int level, double share) {
    for (const int hero : heroes) {
        if (at.army_list_size() >= WorldRules::kTroops) return;
        Army& army = *at.add_army_list();
        army.set_id(++m_lastId);
        army.set_owner_id(owner);
        army.set_card_type(hero);
        army.set_level(level);
        // The army is already in the list, so the first gets position 1. It has to be set before
        // max_hp, whose calculation reads it.
        army.set_pos(at.army_list_size());
        army.set_max_hp(
            static_cast<int>(FightHero{.heroId = hero, .pos = army.pos(), .level = level}.menAtFullStrength()));
        army.set_cur_hp(static_cast<int>(army.max_hp() * share));
    }
}

// His best six wait for him with all their men, and as many soldiers again.
void Realm::garrisonPlayer(Town& at) {
    for (const int64_t uid : m_setup.heroes) {
        const auto hero = m_office.hero(uid);
        // A hero who can't be found is skipped without leaving a gap, since positions follow the
        // number already placed.
        if (!hero || at.army_list_size() >= WorldRules::kTroops) continue;
        addHero(at, at.army_list_size() + 1, uid, *hero, static_cast<int>(hero->card.max_hp()));
    }
    m_reserves[at.city_id()] = static_cast<double>(menIn(at.army_list()));
}

void Realm::addHero(Town& at, int pos, int64_t uid, const WarHero& hero, int men) {
    Army& army = *at.add_army_list();
    army.set_id(uid);
    army.set_owner_id(player());
    army.set_card_type(static_cast<int>(hero.card.card_type()));
    army.set_level(static_cast<int>(hero.card.level()));
    army.set_star(static_cast<int>(hero.card.star()));
    army.set_fight_power(hero.card.fight_power());
    army.set_pos(pos);
    army.set_max_hp(static_cast<int>(hero.card.max_hp()));
    army.set_cur_hp(men);
}

// ---------------------------------------------------------------- looking things up

Realm::Town& Realm::town(int64_t id) {
    const auto found = m_towns.find(static_cast<int>(id));
    if (found == m_towns.end()) refuse(kNotOwnTown);
    // Asking for a town here marks it to be sent, even if nothing is changed afterwards. Code that
    // merely looks goes to m_towns directly.
    m_newTowns.insert(found->first);
    return found->second;
}
Realm::Town& Realm::ownTown(int64_t id) {
    Town& found = town(id);
    // Past this check the town has an entry in m_reserves, which the orders about soldiers rely
    // on.
    if (found.owner_id() != player()) refuse(kNotOwnTown);
    return found;
}

Realm::LordOnMap* Realm::lord(int64_t id) { return findIn(m_lords, id, &LordOnMap::id); }

bool Realm::areBound(int64_t a, int64_t b) const {
    // Two towns that are nobody's, both with owner 0, are not on one side.
    if (a == b) return a != 0;
    const LordOnMap *one = lord(a), *other = lord(b);
    if (!one || !other) return false;
    // Vassals of the same master are bound to each other, but the ally of one's master is not. One
    // side's ally is enough to test, as bind sets both.
    return one->ally() == b || one->master() == b || other->master() == a ||
           (one->master() != 0 && one->master() == other->master());
}

bool Realm::holds(const Town& at, JiCeState state) const {
    return std::ranges::any_of(at.state_list(), [&](const msg::msgcitystate& one) {
        // A state can outlast its time in the list, so its end is checked as well.
        return one.state() == static_cast<int>(state) && one.end_time() > now();
    });
}

int64_t Realm::menIn(const Armies& armies) {
    // The sum starts as a 64-bit number; a plain 0 would add up in int.
    return std::accumulate(armies.begin(), armies.end(), int64_t{0},
                           [](int64_t sum, const Army& army) { return sum + army.cur_hp(); });
}

bool Realm::isBusy(int64_t hero) const {
    const auto isIn = [hero](const auto& armies) { return std::ranges::count(armies, hero, &Army::id) > 0; };
    const auto marches = [&](const auto& list) {
        return std::ranges::any_of(list, [&](const March& march) { return isIn(march.army_list()); });
    };
    // A hero counts as busy in a garrison, among the attackers of a town or on the march; station
    // and changeTroops both refuse him then.
    return std::ranges::any_of(m_towns,
                               [&](const auto& entry) {
                                   return isIn(entry.second.army_list()) || marches(entry.second.attack_list());
                               }) ||
           std::ranges::any_of(m_marches, [&](const auto& entry) { return isIn(entry.second.army_list()); });
}

// Who hasn't sent a scout sees no men.
Realm::Town Realm::seen(const Town& at) const {
    // Work is done on a copy, so that what is struck out here stays in the realm.
    Town known = at;
    if (at.owner_id() == player()) known.set_reserve_force_num(static_cast<int>(valueIn(m_reserves, at.city_id())));
    known.set_force_num(static_cast<int>(menIn(at.army_list())));
    // Bound lords show their garrisons without a scout, and a scouted town shows its own until the
    // owner changes.
    if (areBound(at.owner_id(), player()) || m_searched.contains(at.city_id())) return known;
    known.clear_army_list();
    known.clear_force_num();
    return known;
}

// Which town is a lord's main one, only a stratagem reveals.
Realm::LordOnMap Realm::seen(const LordOnMap& role) const {
    LordOnMap known = role;
    const auto main = m_towns.find(role.main_city());
    // The main town stays visible for bound lords, or while kDRGH is in force on it.
    if (!areBound(role.id(), player()) && !(main != m_towns.end() && holds(main->second, JiCeState::kDRGH)))
        known.clear_main_city();
    return known;
}

// ---------------------------------------------------------------- what is told

void Realm::enter(const msg::msgc11100&, msg::msgs11100& reply) {
    for (const auto& [plan, time] : m_planUses) tellPlanUse(plan);
    reply.set_start_time(m_startTime);
    reply.set_fight_time(m_fightTime);
    reply.set_map_type(m_setup.mapType);
    reply.set_search_time(m_searchTime);
    reply.set_coin(static_cast<int64_t>(m_copper));
    reply.set_food(static_cast<int64_t>(m_food));
    reply.set_main_city(lord(player())->main_city());
    for (const int id : m_searched) reply.add_search_city_list(id);
    for (const auto& [id, at] : m_towns) *reply.add_city_list() = seen(at);
    for (const auto& [id, march] : m_marches) *reply.add_object_list() = march;
    for (const LordOnMap& role : m_lords) *reply.add_role_list() = seen(role);
    // Box ids count from 1: with 2 opened of 4 got, ids 3 and 4 are sent.
    for (size_t box = m_boxesOpened; box < m_boxesGot; ++box)
        reply.add_box_info()->set_box_id(static_cast<int>(box + 1));
}

void Realm::changeTroops(int64_t hero, bool isOtherType) {
    if (isBusy(hero)) refuse(kHeroBusy);
    // Each hero may change his type once in a realm. The busy check comes first, so that a refusal
    // there doesn't use up this one change.
    if (isOtherType && !m_changed.insert(hero).second) refuse(kTroopsChanged);
}

void Realm::heroStates(msg::msgs11116& out) const {
    const auto add = [&](const Armies& armies, HeroState state, int at) {
        for (const Army& army : armies) {
            // Towns and marches may hold armies of others, and the player's may stand in a town
            // that isn't his, so the owner of each army decides.
            if (army.owner_id() != player()) continue;
            msg::msgcardstate& entry = *out.add_chagne_list();
            entry.set_id(army.id());
            entry.set_state(static_cast<int>(state));
            entry.set_city_id(at);
        }
    };
    for (const auto& [id, at] : m_towns) {
        add(at.army_list(), at.fighting_state() > 0 ? HeroState::kFighting : HeroState::kInGarrison, id);
        for (const March& march : at.attack_list()) add(march.army_list(), HeroState::kFighting, id);
    }
    for (const auto& [id, march] : m_marches) add(march.army_list(), HeroState::kInMarch, march.to_city());
}

void Realm::tellChanges() {
    // The exchange empties the set before the loop, so a lord is sent once however often he was
    // marked.
    for (const int64_t id : std::exchange(m_newLords, {})) {
        msg::msgs11124 push;
        *push.mutable_role() = seen(*lord(id));
        m_office.send(push);
    }
    for (const int id : std::exchange(m_newTowns, {})) {
        msg::msgs11118 push;
        *push.mutable_city() = seen(m_towns.at(id));
        m_office.send(push);
    }
    for (const int64_t id : std::exchange(m_newMarches, {})) {
        const auto march = m_marches.find(id);
        // A march that ended after it was marked has nothing left to show and is skipped.
        if (march == m_marches.end()) continue;
        msg::msgs11117 push;
        *push.mutable_object() = march->second;
        m_office.send(push);
    }
    for (const int64_t id : std::exchange(m_goneMarches, {})) {
        msg::msgs11127 push;
        push.set_id(id);
        m_office.send(push);
    }
    if (!std::exchange(m_isStoreNew, false)) return;
    msg::msgs11110 push;
    push.set_food(static_cast<int64_t>(m_food));
    push.set_coin(static_cast<int64_t>(m_copper));
    for (const auto& [id, soldiers] : m_reserves) {
        push.add_city_id(id);
        // The order of the three lists matters: the entries at the same place belong to one town.
        push.add_force_num(static_cast<int>(menIn(m_towns.at(id).army_list())));
        push.add_reserve_force_num(static_cast<int>(soldiers));
    }
    m_office.send(push);
}

void Realm::tick() {
    // Income comes before endWorks, so when it is due, a building finished in this tick is still
    // paid at its old level.
    tickIncome();
    for (auto& [id, at] : m_towns) endWorks(at);
    tickMarches();
    std::vector<int> decided;
    // The ids are gathered first, so that decide may change m_sieges without upsetting this loop.
    for (const auto& [id, siege] : m_sieges) {
        if (siege.end <= now()) decided.push_back(id);
    }
    for (const int id : decided) decide(m_towns.at(id));
    tickComputer();
    tickAnswers();
    tickApproaches();
    // Last, so that all the steps above reach the client in the same tick.
    tellChanges();
}

// ---------------------------------------------------------------- the end

int Realm::towns() const { return static_cast<int>(m_reserves.size()); }

int Realm::place() const {
    // Only lords not bound to him can push him down, and equals share a place: with 5 towns
    // against rivals with 7, 5 and 3 he is second.
    return 1 + static_cast<int>(std::ranges::count_if(m_lords, [this](const LordOnMap& role) {
               return !areBound(role.id(), player()) && role.city_list_size() > towns();
           }));
}

std::optional<Realm::End> Realm::end() const {
    if (m_isLost) return End{.isLost = true};
    const auto isRival = [this](const LordOnMap& role) {
        return role.city_list_size() > 0 && !areBound(role.id(), player());
    };
    // Once no rival holds a town he has won, whatever time is left.
    if (std::ranges::none_of(m_lords, isRival)) return End{.isWon = true};
    // An end time in the setup takes precedence; without one the usual length is counted from the
    // start.
    if (now() < (m_setup.endTime > 0 ? m_setup.endTime : m_startTime + WorldRules::matchTime())) return std::nullopt;
    const auto isEven = [&](const LordOnMap& role) { return isRival(role) && role.city_list_size() == towns(); };
    // A rival with equally many towns at the top makes a draw: with 5 against 5 his place is 1,
    // yet he has neither won nor lost.
    return End{.isWon = place() == 1 && std::ranges::none_of(m_lords, isEven), .isLost = place() > 1};
}
