/*
 * Sets up a war, drives it and tells the player about it. The first constructor fills his stores,
 * has makeLegions lay out cities, owners and garrisons, and starts the timers. From then on tick
 * moves troops, cities and computer players, sends the changes, and ends and settles the war when
 * its time is up. Buildings are made in setBuilding, also when a city is converted or raised
 * later, and their values are looked up through techOf.
 */
#include "war/War.h"

#include <algorithm>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"

// The beginning of a war, its clock, and what is told of it.

namespace {

constexpr int kMapType = 1, kMapLevel = 1;
constexpr int kLength = 5400;  // seconds of fighting

}  // namespace

War::War(WarOffice& office) : WarField(office), m_room(*LegionMapRoomConfig::of(kMapType, kMapLevel)) {
    m_id = now();
    m_own.set_max_count(argOf("legion_war_initial_line_num"));
    m_own.set_food(m_room.initial_food);
    m_own.set_coin(m_room.initial_coin);
    m_own.set_ore(m_room.initial_minerals);
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows()) {
        auto& plan = *m_own.add_junce_list();
        plan.set_type(row.id);
        plan.set_count(row.max_time);
    }
    makeLegions();
    m_own.set_ore_max(mostOf(LegionMapResType::kOre));
    // Emptied after the map is laid out, so that nothing entered in these lists on the way is left
    // over as news.
    m_newCities.clear();
    m_newTroops.clear();
    m_nextMove = m_nextRanking = m_nextWork = m_nextYield = m_nextHunger = m_nextRest = m_nextBuild = m_lastArrows =
        now();
    m_nextBags = nextBags();
    m_nextAttack = m_fightTime + 60;
    m_nextPlan = m_fightTime;
}

// For a war that is loaded: it sets only the office and the room and makes no map, so the rest has
// to be filled in before the first tick.
War::War(WarOffice& office, Saved) : WarField(office), m_room(*LegionMapRoomConfig::of(kMapType, kMapLevel)) {}

bool War::isOnTodaysMap() const {
    // An empty map has to be ruled out by itself, as all_of is true for it. One city whose id has
    // left the table is enough for a no.
    return !m_cities.empty() &&
           std::ranges::all_of(m_cities, [](const auto& city) { return LegionCityConfig::find(city.first); });
}

void War::makeLegions() {
    joinLegions();
    std::vector<int64_t> legions{m_own.group_id()};  // his own takes the first main city
    for (auto& [id, group] : m_legions) {
        if (id != m_own.group_id()) legions.push_back(id);
        // Gives 8000 to 11999 points.
        group.set_group_jifen(8000 + static_cast<int64_t>(m_random() % 4000));
        group.set_trick_value(argOf("legion_war_silkbag_initial_max"));
    }
    size_t next = 0;
    for (const LegionCityConfig& row : LegionCityConfig::rows()) {
        if (row.type != kMapType) continue;
        makeCity(row);
        // Main cities are handed out in the table's order. If there are more of them than legions,
        // the rest stay nobody's.
        if (row.initial_change_tpye == LegionBuildType::kMainCity && next < legions.size())
            m_legions[legions[next++]].set_main_city(row.id);
    }
    // A legion begins with its main city and the buildings beside it.
    for (const int64_t legion : legions) {
        // Needs a loop of its own: a neighbour may come later in the table than the main city, and
        // makeCity must have given it its building before it is looked at.
        const int mainCity = static_cast<int>(m_legions[legion].main_city());
        m_cities[mainCity].set_group_id(legion);
        for (const int beside : m_roads[mainCity]) {
            if (m_cities[beside].build_type() > 0) m_cities[beside].set_group_id(legion);
        }
    }
    for (auto& [id, city] : m_cities) {
        const bool isNobodys = !m_legions.contains(city.group_id());
        // A city of nobody gets 15000 to 35000, fixed by its id: for id 7, 7 * 37 % 5 is 4, which
        // makes 15000 + 4 * 5000 = 35000.
        makeGarrison(id, isNobodys ? 15000 + id * 37 % 5 * 5000 : isMainCity(id) ? 90000 : 40000);
        // The player's own ore is already in m_own. This has to follow makeCity, whose setBuilding
        // puts the ore of a warehouse at 0.
        if (city.build_type() == static_cast<int>(LegionBuildType::kWarehouse) && !isOurs(id))
            city.set_ore_num(m_room.initial_minerals);
        if (!isNobodys) city.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    }
}

void War::makeCity(const LegionCityConfig& row) {
    m_roads[row.id] = row.neighborhood;
    City& city = m_cities[row.id];
    city.set_city_id(row.id);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    setBuilding(city, row.initial_change_tpye, m_room.initial_city_level);
}

void War::setBuilding(City& city, LegionBuildType type, int level) {
    constexpr int64_t kFirstOre = 20000;
    // Everything the building holds is set anew here, so who wants to keep ore or soldiers must
    // save them first. Type and level have to be in place before techOf is asked below.
    city.set_build_type(static_cast<int>(type));
    city.set_level(level);
    city.set_force_num(type == LegionBuildType::kBarracks ? m_room.initial_arm : 0);
    city.set_ore_num(type == LegionBuildType::kMintage ? kFirstOre : 0);
    city.clear_tech_list();
    const LegionChangeLevelConfig* row = LegionChangeLevelConfig::of(type, level);
    for (const auto& [tech, highest] : row->technology) {
        auto& entry = *city.add_tech_list();
        entry.set_tech_type(static_cast<int>(tech));
        entry.set_level(highest);
    }
    using enum LegionTechAttrType;
    // Comes after the technologies are listed, since techOf reads them. One that the building
    // lacks adds 0.
    city.set_damage(static_cast<int64_t>(techOf(city, LegionTechType::kAddArrowDamage, kAddArrowBaseDamage) +
                                         techOf(city, LegionTechType::kAddBoltDamage, kAddBoltBaseDamage)));
}

// --- looking things up

int64_t War::startTime() const { return m_fightTime - argOf("legion_city_propect_time"); }
bool War::isDecisive() const { return now() >= startTime() + argOf("legion_war_decisive_victory_time"); }

bool War::isAtPeace(const City& city) const {
    return !isFighting() &&
           LegionCityConfig::find(static_cast<int>(city.city_id()))->city_type == LegionCityType::kProtected;
}

double War::techOf(const City& city, LegionTechType type, LegionTechAttrType attr) const {
    // Gives 0 both when the city lacks the technology and when its row has no such value, so
    // callers can't tell these apart.
    for (const msg::legiontech& tech : city.tech_list()) {
        if (tech.tech_type() != static_cast<int>(type)) continue;
        const auto* row = LegionTechnologyConfig::of(static_cast<LegionBuildType>(city.build_type()), type,
                                                     static_cast<int>(tech.level()));
        for (const auto& [kind, value] : row->arg) {
            if (kind == attr) return value;
        }
    }
    return 0;
}

int War::checkPost(const std::vector<int>& allowed) const {
    // The result is an error code, 0 meaning allowed, and so fits refuseIf. A player without a
    // role in the war is refused too.
    const msg::legionrole* self = roleOf(m_office.playerId());
    return self && std::ranges::count(allowed, self->group_office()) > 0 ? 0 : kNoPower;
}

// --- what is told

void War::tellChanges() {
    tellChangesIn<msg::msgs13001, msg::msgs13010, msg::msgs13002>();
    countCities();
}

// What the legion holds now. Once it is out, what it had last counts.
void War::countCities() {
    const auto legion = m_legions.find(m_own.group_id());
    if (legion == m_legions.end() || !isOurs(legion->second.main_city())) return;
    std::map<int64_t, int64_t> counts;
    // Kinds counted before start at 0. Otherwise a kind whose last building was lost would be
    // missing from the new counts, and its fall to 0 would not be told.
    for (const auto& [building, count] : m_counted) counts[building] = 0;
    for (const auto& [id, land] : m_cities) {
        if (!isOurs(id)) continue;
        // Key 0 holds the number of all cities, which is why those without a building are kept out
        // of the count by kind.
        ++counts[0];
        if (land.build_type() != 0) ++counts[land.build_type()];
    }
    for (const auto& [building, count] : counts) {
        // The -1 differs from any real count, so a kind seen for the first time is told as well.
        if (valueIn(m_counted, building, -1) != count)
            m_office.count(building == 0 ? Deed::kCitiesHeld : Deed::kBuildingsHeld, building, count);
    }
    m_counted = counts;
}

void War::tellOwn() {
    msg::msgs13023 push;
    *push.mutable_geren() = m_own;
    m_office.send(push);
}

void War::tellExit(const msg::legionquitgroup& legion) {
    if (legion.group_id() == m_capitalOwner) setCapitalOwner(0);
    msg::msgs13024 push;
    push.set_group_id(legion.group_id());
    push.set_rank(legion.rank());
    push.set_name(legion.group_name());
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
    msg::legionmap& map = *reply.mutable_map();
    fillMap(map);
    map.set_map_type(kMapType);
    map.set_map_level(kMapLevel);
    for (const auto& effect : m_effects) *map.add_junce_list() = effect;
    map.set_box_id(m_box);
    map.mutable_box_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
    map.set_luoyang_owner_id(m_capitalOwner);
    m_nextRanking = now();  // who enters doesn't wait for it
}

void War::addStandings(msg::msgs13519& out) const {
    addLegions(out);
    std::vector<msg::legionrole> roles = allRoles();
    std::ranges::stable_sort(roles, std::greater(), &msg::legionrole::score);
    int rank = 0;
    for (const msg::legionrole& role : roles) {
        auto& entry = *out.mutable_role_rank_info()->add_role_list();
        entry.set_id(role.base().id());
        entry.set_name(role.base().name());
        entry.set_icon(static_cast<int>(role.base().icon()));
        if (const Lord* lord = findComputerLord(role.base().id())) entry.set_level(lord->level);
        entry.set_group_name(legionName(role.group_id()));
        entry.set_value(role.score());
        // Those without points come last and get rank 0: scores of 50, 20 and 0 give the ranks 1,
        // 2 and 0.
        entry.set_rank(role.score() > 0 ? ++rank : 0);
    }
}

// --- the clock

void War::tick() {
    // Once the player's legion is out, the map stands still for him, but the clock goes on, and he
    // is settled with only when the full time has passed.
    if (m_overTime == 0) {
        tickTroops();
        tickCities();
        tickComputer();
        if (m_overTime == 0) tickExtras();  // the player's legion may be out by now
        tellChanges();
    }
    if (now() < m_fightTime + kLength) return;
    finish();
    settle();
}

// --- for developers and roads

void War::addPoints(int64_t points) {
    constexpr int64_t kSoldiersEach = 660;
    // The amount passed on is in soldiers, not points: 10 points become 6600.
    credit(m_office.playerId(), LegionIntegralType::kLegionKill, points * kSoldiersEach);
}
