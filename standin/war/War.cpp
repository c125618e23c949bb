#include "war/War.h"

#include <algorithm>
#include <cmath>

#include "Tables.h"

// The beginning of a war, its clock, and what is told of it.

namespace {

constexpr int kMapType = 1, kMapLevel = 1;
constexpr int kLength = 5400;  // seconds of fighting

}  // namespace

War::War(WarOffice& office) : m_office(office), m_room(*LegionMapRoomConfig::find(kMapType * 1000 + kMapLevel)) {
    m_id = now();
    m_fightTime = office.fightTime();
    m_own.set_max_count(argOf("legion_war_initial_line_num"));
    m_own.set_food(m_room.initial_food);
    m_own.set_coin(m_room.initial_coin);
    m_own.set_ore(30000);
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows()) {
        auto& plan = *m_own.add_junce_list();
        plan.set_type(row.id);
        plan.set_count(row.max_time);
    }
    makeLegions();
    m_own.set_ore_max(mostOf(LegionMapResType::kOre));
    m_newCities.clear();
    m_newTroops.clear();
    m_nextMove = m_nextRanking = m_nextYield = m_nextHunger = now();
    m_nextBags = now() + argOf("legion_war_silkbag_add");
    m_nextAttack = m_fightTime + 60;
}

void War::makeLegions() {
    const std::vector<WarLegion> legions = m_office.legions();
    m_own.set_group_id(legions.front().id);
    for (const WarLegion& legion : legions) {
        msg::legiongroup& group = m_legions[legion.id];
        group.set_group_id(legion.id);
        group.set_group_name(legion.name);
        group.set_group_jifen(8000 + static_cast<int64_t>(m_random() % 4000));
        group.set_trick_value(argOf("legion_war_silkbag_initial_max"));
        for (const WarMember& member : legion.members) {
            msg::legionrole& role = *group.add_role_list();
            describe(member.lord, *role.mutable_base());
            role.set_group_id(legion.id);
            role.set_group_office(member.post);
            role.set_score(member.lord.id == m_office.playerId() ? 0 : static_cast<int64_t>(m_random() % 900));
        }
    }
    size_t next = 0;
    for (const LegionCityConfig& row : LegionCityConfig::rows()) {
        if (row.type != kMapType) continue;
        makeCity(row);
        if (row.initial_change_tpye == LegionBuildType::kMainCity && next < legions.size())
            m_legions[legions[next++].id].set_main_city(row.id);
    }
    // A legion begins with its main city and the buildings beside it.
    for (const WarLegion& legion : legions) {
        const int mainCity = static_cast<int>(m_legions[legion.id].main_city());
        m_cities[mainCity].set_group_id(legion.id);
        for (const int beside : m_roads[mainCity]) {
            if (m_cities[beside].build_type() > 0) m_cities[beside].set_group_id(legion.id);
        }
    }
    for (auto& [id, city] : m_cities) {
        const auto legion = m_legions.find(city.group_id());
        if (legion == m_legions.end()) {
            station(m_troops[makeTroop(LegionTroopType::kNpc, 0, id, 1500 + id * 37 % 5 * 500)], id);
            continue;
        }
        // The player isn't alone, but needs no help either.
        const auto& roles = legion->second.role_list();
        const int64_t role = roles[roles.size() - 1].base().id();
        const bool isMain = legion->second.main_city() == id;
        if (role != m_office.playerId())
            station(m_troops[makeTroop(LegionTroopType::kRoleTroop, role, id, isMain ? 9000 : 4000)], id);
        city.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    }
}

void War::makeCity(const LegionCityConfig& row) {
    m_roads[row.id] = row.neighborhood;
    City& city = m_cities[row.id];
    city.set_city_id(row.id);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    setBuilding(city, static_cast<int>(row.initial_change_tpye), m_room.initial_city_level);
}

void War::setBuilding(City& city, int type, int level) {
    constexpr int64_t kTowerDamage = 80, kFirstOre = 20000;
    city.set_build_type(type);
    city.set_level(level);
    city.set_force_num(type == static_cast<int>(LegionBuildType::kBarracks) ? m_room.initial_arm : 0);
    city.set_ore_num(type == static_cast<int>(LegionBuildType::kMintage) ? kFirstOre : 0);
    const bool isTower =
        type == static_cast<int>(LegionBuildType::kArrowTower) || type == static_cast<int>(LegionBuildType::kBoltTower);
    city.set_damage(isTower ? kTowerDamage : 0);
    city.clear_tech_list();
    const LegionChangeLevelConfig* row = LegionChangeLevelConfig::find(type * 100 + level);
    for (const auto& [tech, highest] : row->technology) {
        auto& entry = *city.add_tech_list();
        entry.set_tech_type(static_cast<int>(tech));
        entry.set_level(highest);
    }
}

// Six heroes with so many soldiers together.
int64_t War::makeTroop(LegionTroopType type, int64_t role, int64_t cityId, int64_t soldiers) {
    const int64_t id = nextId();
    Troop& troop = m_troops[id];
    troop.set_id(id);
    troop.set_role_id(role);
    troop.set_city_id(cityId);
    troop.set_type(static_cast<int>(type));
    troop.set_state(static_cast<int>(LegionTroopState::kDefensive));
    const Lord* lord = findLord(role);
    const std::vector<int> heroes = lord ? lord->heroes() : std::vector<int>{10073, 10063, 10117, 10163, 10164, 10107};
    for (const int hero : heroes) {
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(nextId());
        card.set_card_type(hero);
        card.set_star(5);
        card.set_level(10);
        card.set_pos(troop.card_list_size());
        card.set_hp(soldiers / static_cast<int64_t>(heroes.size()));
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
    return id;
}

// --- looking things up

int64_t War::startTime() const { return m_fightTime - argOf("legion_city_propect_time"); }
bool War::isDecisive() const { return now() >= startTime() + argOf("legion_war_decisive_victory_time"); }
bool War::isOurs(int64_t cityId) const {
    const auto city = m_cities.find(static_cast<int>(cityId));
    return city != m_cities.end() && city->second.group_id() == m_own.group_id();
}

War::Troop* War::team(int64_t index) {
    const auto entry = std::ranges::find(m_own.biandui_list(), index, &msg::biandui::pos);
    const auto troop = entry == m_own.biandui_list().end() ? m_troops.end() : m_troops.find(entry->troop_id());
    return troop == m_troops.end() ? nullptr : &troop->second;
}

const msg::legionrole* War::roleOf(int64_t id) const {
    for (const auto& [legionId, legion] : m_legions) {
        for (const msg::legionrole& role : legion.role_list()) {
            if (role.base().id() == id) return &role;
        }
    }
    return nullptr;
}
int64_t War::legionOf(const Troop& troop) const {
    const msg::legionrole* role = roleOf(troop.role_id());
    return role ? role->group_id() : 0;
}

int64_t War::soldiersOf(const Troop& troop) {
    int64_t sum = 0;
    for (const msg::legioncard& card : troop.card_list()) sum += card.hp();
    return sum;
}

double War::techOf(const City& city, LegionTechType type, LegionTechAttrType attr) const {
    for (const msg::legiontech& tech : city.tech_list()) {
        if (tech.tech_type() != static_cast<int>(type)) continue;
        const int id = static_cast<int>(city.build_type() * 10000 + tech.tech_type() * 100 + tech.level());
        for (const auto& [kind, value] : LegionTechnologyConfig::find(id)->arg) {
            if (kind == attr) return value;
        }
    }
    return 0;
}

int War::checkPost(const std::vector<int>& allowed) const {
    const msg::legionrole* self = roleOf(m_office.playerId());
    return self && std::ranges::count(allowed, self->group_office()) > 0 ? 0 : kNoPower;
}

// --- what is told

War::Troop& War::change(Troop& troop) {
    m_newTroops.insert(troop.id());
    return troop;
}
War::City& War::change(City& city) {
    m_newCities.insert(static_cast<int>(city.city_id()));
    return city;
}

void War::removeTroop(int64_t id) {
    m_newTroops.erase(id);
    if (m_troops.erase(id) > 0) m_goneTroops.push_back(id);
}

// Troops first: a march whose troop isn't known looks like an enemy's.
void War::tellChanges() {
    if (!m_newTroops.empty() || !m_goneTroops.empty()) {
        msg::msgs13001 push;
        for (const int64_t id : std::exchange(m_newTroops, {})) *push.add_update_troop_list() = m_troops.at(id);
        for (const int64_t id : std::exchange(m_goneTroops, {})) push.add_delete_troop_list(id);
        m_office.send(push);
    }
    if (!m_newMarches.empty() || !m_arrived.empty()) {
        msg::msgs13010 push;
        for (const int64_t id : std::exchange(m_newMarches, {})) *push.add_update_march_list() = m_marches.at(id);
        for (const int64_t id : std::exchange(m_arrived, {})) push.add_arrive_march_list(id);
        m_office.send(push);
    }
    if (!m_newCities.empty()) {
        msg::msgs13002 push;
        for (const int id : std::exchange(m_newCities, {})) *push.add_city_list() = m_cities.at(id);
        m_office.send(push);
    }
}

void War::tellOwn() {
    msg::msgs13023 push;
    *push.mutable_geren() = m_own;
    m_office.send(push);
}

void War::tellPoints() {
    msg::msgs13068 push;
    push.set_score(m_own.score());
    *push.mutable_score_detail_list() = m_own.score_detail_list();
    m_office.send(push);
}

void War::enter(const msg::msgc13000&, msg::msgs13000& reply) {
    if (m_overTime > 0) refuse(kOutOfWar);
    tick();
    msg::legionmap& map = *reply.mutable_map();
    map.set_id(m_id);
    map.set_map_type(kMapType);
    map.set_map_level(kMapLevel);
    map.set_fight_time(m_fightTime);
    for (const auto& [id, city] : m_cities) *map.add_city_list() = city;
    for (const auto& [id, legion] : m_legions) *map.add_group_list() = legion;
    for (const auto& [id, troop] : m_troops) *map.add_troop_list() = troop;
    for (const auto& [id, march] : m_marches) *map.add_march_list() = march;
    for (const auto& effect : m_effects) *map.add_junce_list() = effect;
    for (const auto& legion : m_quit) *map.add_quit_group_list() = legion;
    *map.mutable_geren() = m_own;
    map.set_box_id(m_box);
    map.mutable_box_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
    map.set_luoyang_owner_id(m_capitalOwner);
    m_nextRanking = now();  // who enters doesn't wait for it
}

void War::addStandings(msg::msgs13519& out) const {
    const bool isOut = m_overTime > 0, isOver = m_legions.empty();
    out.set_can_fight(static_cast<int>(isOver  ? WarResultFlag::kOver
                                       : isOut ? WarResultFlag::kOut
                                               : WarResultFlag::kGrouped));
    std::map<int64_t, std::string> names;
    const auto addLegion = [&](int64_t id, const std::string& name, int64_t rank) {
        auto& entry = *out.add_group_list();
        entry.set_group_id(id);
        entry.set_group_name(name);
        entry.set_rank(static_cast<int>(rank));
        names[id] = name;
    };
    std::vector<msg::legionrole> roles = m_fallen;
    for (const auto& [id, legion] : m_legions) {
        addLegion(id, legion.group_name(), 0);
        roles.insert(roles.end(), legion.role_list().begin(), legion.role_list().end());
    }
    for (const msg::legionquitgroup& legion : m_quit) addLegion(legion.group_id(), legion.group_name(), legion.rank());
    std::ranges::stable_sort(roles, std::greater(), &msg::legionrole::score);
    int rank = 0;
    for (const msg::legionrole& role : roles) {
        auto& entry = *out.mutable_role_rank_info()->add_role_list();
        entry.set_id(role.base().id());
        entry.set_name(role.base().name());
        entry.set_icon(static_cast<int>(role.base().icon()));
        if (const Lord* lord = findLord(role.base().id())) entry.set_level(lord->level);
        entry.set_group_name(names[role.group_id()]);
        entry.set_value(role.score());
        entry.set_rank(role.score() > 0 ? ++rank : 0);
    }
}

// --- the clock

void War::tick() {
    if (m_overTime == 0) {
        tickTroops();
        tickCities();
        tickComputer();
        if (m_overTime == 0) tickExtras();  // the player's legion may be out by now
        tellChanges();
    }
    if (now() >= m_fightTime + kLength) finish();
}

// All legions leave, the one with the fewest points first.
void War::finish() {
    while (!m_legions.empty()) {
        const auto last =
            std::ranges::min_element(m_legions, {}, [](const auto& entry) { return entry.second.group_jifen(); });
        putOut(last->first);
    }
}

void War::putOut(int64_t legionId) {
    const auto legion = m_legions.find(legionId);
    if (legion == m_legions.end()) return;
    const bool isOwn = legionId == m_own.group_id();
    std::vector<int64_t> troops;
    for (const auto& [id, troop] : m_troops) {
        if (legionOf(troop) == legionId) troops.push_back(id);
    }
    for (const int64_t id : troops) {
        std::erase_if(m_marches, [&](const auto& march) {
            if (march.second.troop_id() != id) return false;
            m_newMarches.erase(march.first);
            m_arrived.push_back(march.first);
            return true;
        });
        leaveCity(m_troops.at(id));
        removeTroop(id);
    }
    for (auto& [id, land] : m_cities) {
        if (land.group_id() == legionId) change(land).set_group_id(0);
    }
    msg::legionquitgroup& entry = m_quit.emplace_back();
    entry.set_group_id(legionId);
    entry.set_group_name(legion->second.group_name());
    entry.set_rank(static_cast<int64_t>(m_legions.size()));
    entry.set_score(legion->second.group_jifen());
    m_fallen.insert(m_fallen.end(), legion->second.role_list().begin(), legion->second.role_list().end());
    tellChanges();
    msg::msgs13024 push;
    push.set_group_id(legionId);
    push.set_rank(entry.rank());
    push.set_name(entry.group_name());
    m_office.send(push);
    m_legions.erase(legion);
    if (isOwn || m_legions.empty()) m_overTime = now();
}

// --- for developers and roads

void War::beginFight() { m_fightTime = std::min(m_fightTime, now()); }

void War::muster(int cityId) {
    Troop* troop = team(1);
    if (!troop || !m_cities.contains(cityId)) return;
    leaveCity(*troop);
    for (msg::legioncard& card : *troop->mutable_card_list()) card.set_hp(card.max_hp());
    station(*troop, cityId);
    tellChanges();
}

void War::giveCity(int cityId, int64_t legionId) {
    if (!m_cities.contains(cityId)) return;
    for (const int64_t guard : guardsOf(m_cities.at(cityId))) disband(m_troops.at(guard));
    capture(city(cityId), legionId);
    tellChanges();
}

void War::addPoints(int64_t points) {
    constexpr int64_t kSoldiersEach = 660;
    credit(LegionIntegralType::kLegionKill, points * kSoldiersEach);
}
