/*
 * Sets up a legion war, drives it with a clock and keeps the clients informed. The constructor
 * builds cities and legions from the tables, hands out the first cities and then begins the
 * buildings. From then on tick runs the parts one after another on the shared cities, legions,
 * players and troops, and sends what has changed. When the fighting time is over, the same tick
 * finishes the war and lets settlement pay. Times are in seconds, and the war begins before
 * m_fightTime, when the fighting starts.
 */
#include "war/LegionWar.h"

#include <algorithm>
#include <stdexcept>

#include "Careers.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "contests/Stars.h"
#include "legion/Legions.h"

// The beginning of a legion war, its clock and its messages.

namespace {

constexpr int kMapType = 1, kMapLevel = 1;
constexpr int kLength = 5400;  // seconds from m_fightTime to the end of the war

// The army of an average lord at this time, with a share of his fight power.
FightSide usualArmy(int64_t time, int number = 0, double share = 1) {
    // The days since the server opened decide the career of the average lord. The share changes
    // his fight power alone: with a power of 100000 and a share of 0.5, the army has 50000 at an
    // unchanged level.
    const Career usual = careerAfter(static_cast<double>(serverDay(time) - serverDay(World::instance().openTime)));
    return armiesOf({.id = number,
                     .days = usual.days,
                     .level = usual.level,
                     .power = static_cast<int64_t>(static_cast<double>(usual.power) * share)})
        .front();
}
constexpr double kUsualSoldiers = 200'000;  // soldiers in the formation of an average lord
double countSoldiers(const FightSide& army) {
    double soldiers = 0;
    for (const FightHero& hero : army.heroes) soldiers += static_cast<double>(hero.maxSoldiers());
    return soldiers;
}

}  // namespace

LegionWar::LegionWar(int64_t fightTime, const std::vector<WarLegion>& legions)
    : WarMap(fightTime, argOf("legion_city_propect_time")) {
    // The factor between this war's soldiers and those of the normal armies. If the average army
    // has 50000 soldiers at the start, it is 4.
    m_menEach = kUsualSoldiers / countSoldiers(usualArmy(startTime()));
    makeLegions(legions);
    for (auto& [id, player] : m_players) player.own.set_ore_max(stores.maxOf(player.legion(), LegionMapResType::kOre));
    buildings.begin();
    // What has been made so far is the starting state, which enter sends as a whole map, so it
    // mustn't be treated as new.
    m_newCities.clear();
    m_newTroops.clear();
}

const LegionMapRoomConfig& LegionWar::roomConfig() { return *LegionMapRoomConfig::of(kMapType, kMapLevel); }

void LegionWar::equip(WarFighter& self) {
    self.own.set_max_count(argOf("legion_war_initial_line_num"));
    self.own.set_food(roomConfig().initial_food);
    self.own.set_coin(roomConfig().initial_coin);
    self.own.set_ore(roomConfig().initial_minerals);
    self.own.set_ore_max(stores.maxOf(self.legion(), LegionMapResType::kOre));
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows()) {
        auto& plan = *self.own.add_junce_list();
        plan.set_type(row.id);
        plan.set_count(row.max_time);
    }
}

// Each city needs its row in LegionCityConfig, because cityName and isAtPeace use the result of
// find without a check.
bool LegionWar::isValid() const {
    return m_menEach > 0 && !m_cities.empty() && hasKnownHeroes() &&
           std::ranges::all_of(m_cities,
                               [](const auto& city) { return LegionCityConfig::find(city.first) != nullptr; });
}

void LegionWar::makeLegions(const std::vector<WarLegion>& legions) {
    joinLegions(legions);
    for (auto& [id, group] : m_legions) {
        group.set_group_jifen(LegionPoints::kFirst);
        group.set_trick_value(argOf("legion_war_silkbag_initial_max"));
    }
    size_t next = 0;
    for (const LegionCityConfig& row : LegionCityConfig::rows()) {
        if (row.type != kMapType) continue;
        makeCity(row);
        // Main cities go to the legions in the order of the table, so the first one belongs to
        // legions[0]. Those beyond the number of legions get no owner here, while too few of them
        // stop the setup with an exception.
        if (row.initial_change_tpye == LegionBuildType::kMainCity && next < legions.size())
            m_legions[legions[next++].id].set_main_city(row.id);
    }
    if (next < legions.size()) throw std::out_of_range("LegionCityConfig has too few main cities");
    // A legion begins with its main city and the neighbouring cities that have a building.
    for (const WarLegion& legion : legions) {
        // Needs the finished loop above, since a neighbour may come later in the table than the
        // main city. A city with a building that lies beside two main cities goes to the legion
        // that comes later in the list.
        const int mainCity = static_cast<int>(m_legions[legion.id].main_city());
        m_cities[mainCity].set_group_id(legion.id);
        for (const int beside : m_roads[mainCity]) {
            if (m_cities[beside].build_type() > 0) m_cities[beside].set_group_id(legion.id);
        }
    }
    for (auto& [id, city] : m_cities) {
        makeGarrison(id);
        // The warehouses of a legion with players are empty at first, because the ore is in the players' own stores.
        if (city.build_type() == static_cast<int>(LegionBuildType::kWarehouse) && !hasPlayer(city.group_id()))
            city.set_ore_num(roomConfig().initial_minerals);
        if (city.group_id() != 0) city.set_cf_next_time(startTime() + argOf("legion_war_city_npc_time"));
    }
}

// The army of a computer-controlled lord, or that of a neutral city. The latter has a little more than half of the
// average fight power beside a main city, and more with each further step away from it.
std::optional<FightSide> LegionWar::armyOf(const Troop& troop) const {
    // The share is 0.5 plus 0.05 for each step: one step from the nearest main city gives 0.55,
    // four steps give 0.7. Troops that belong neither to a computer-controlled lord nor to a
    // neutral city get no army.
    constexpr double kMin = 0.5, kStep = 0.05;
    if (const auto lord = findComputerLord(troop.role_id())) return withStars(armiesOf(*lord).front());
    if (troop.type() != static_cast<int>(LegionTroopType::kNpc)) return {};
    const int cityId = static_cast<int>(troop.city_id());
    double steps = std::numeric_limits<double>::max();
    for (const auto& [id, city] : m_cities) {
        if (city.build_type() == static_cast<int>(LegionBuildType::kMainCity))
            steps = std::min(steps, distance(id, cityId, 0, {}, true).value_or(steps));
    }
    return withStars(usualArmy(startTime(), cityId, kMin + kStep * steps));
}

void LegionWar::makeCity(const LegionCityConfig& row) {
    m_roads[row.id] = knownIds<LegionCityConfig>(row.neighborhood);
    City& city = m_cities[row.id];
    city.set_city_id(row.id);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
    LegionWarBuildings::set(city, row.initial_change_tpye, roomConfig().initial_city_level);
}

// --- looking things up

int64_t LegionWar::startTime() const { return m_fightTime - argOf("legion_city_propect_time"); }
// Counted from startTime, thus from before the fighting: with a fight time of 10000, 600 seconds
// of protection and a value of 3000, it is true from 12400.
bool LegionWar::isDecisive() const { return now() >= startTime() + argOf("legion_war_decisive_victory_time"); }

bool LegionWar::isAtPeace(const City& city) const {
    return !isFighting() && LegionCityConfig::find(city.city_id())->city_type == LegionCityType::kProtected;
}

const std::string& LegionWar::cityName(int64_t id) const { return LegionCityConfig::find(id)->city_name; }

// The member's current post. A player who has left the legion still fights as an ordinary member.
int64_t LegionWar::postOf(const msg::legionrole& role) {
    const LegionState* legion = findIn(allLegions(), role.group_id());
    const LegionMember* member = legion ? findIn(legion->members, role.base().id()) : nullptr;
    return member ? member->post : LegionPost::kMember;
}
int LegionWar::checkPost(const WarFighter& self, const std::vector<int>& allowed) const {
    const msg::legionrole* role = roleOf(self.id);
    return role && std::ranges::count(allowed, postOf(*role)) > 0 ? 0 : kNoPower;
}

// --- messages and missions

void LegionWar::sendChanges() {
    sendChangesIn<msg::msgs13001, msg::msgs13010, msg::msgs13002>();
    countCities();
}

// A player's own troop counts for him alone. The deed of a computer-controlled member counts for
// each player of his legion, through countFromMember.
void LegionWar::countFor(const Troop& troop, ProgressType progressType, int64_t amount) {
    if (const WarFighter* player = playerOf(troop)) return player->count(progressType, 0, amount);
    for (const WarFighter* player : allPlayersOf(legionOf(troop))) player->countFromMember(progressType, amount);
}

// Updates the missions that count the cities of a player's legion, also for players who haven't entered the war. When
// the legion is out, its last numbers remain.
void LegionWar::countCities() {
    std::map<int64_t, std::map<int64_t, int64_t>> held;  // by legion
    for (const auto& [id, city] : m_cities) {
        // Key 0 holds the number of all cities, the other keys those of one building type. A
        // legion with five cities, two of them of type 3, has {0: 5, 3: 2}.
        ++held[city.group_id()][0];
        if (city.build_type() != 0) ++held[city.group_id()][city.build_type()];
    }
    for (const auto& [id, player] : m_players) {
        const auto legion = m_legions.find(player.legion());
        if (legion == m_legions.end() || !isOurs(player, legion->second.main_city())) continue;
        std::map<int64_t, int64_t>& known = m_counted[id];
        std::map<int64_t, int64_t> counts = held[player.legion()];
        // A type that the legion no longer holds is missing from counts, so it is added with 0. If
        // known is {0: 5, 3: 1} and the city of type 3 falls, counts becomes {0: 4, 3: 0}, and
        // both missions get their new value.
        for (const auto& [building, count] : known) counts.try_emplace(building, 0);
        for (const auto& [building, count] : counts) {
            // -1 can't be a real count, so a number is reported the first time and afterwards when
            // it changes.
            if (valueIn(known, building, -1) != count)
                player.count(building == 0 ? ProgressType::kCitiesHeld : ProgressType::kBuildingsHeld, building, count);
        }
        known = counts;
    }
}

void LegionWar::sendRole(const msg::legionrole& role) {
    msg::msgs13003 push;
    *push.add_role_list() = role;
    sendToAll(push);
}

void LegionWar::sendExit(const msg::legionquitgroup& legion) {
    if (legion.group_id() == m_capitalOwner) setCapitalOwner(0);
    msg::msgs13024 push;
    push.set_group_id(legion.group_id());
    push.set_rank(legion.rank());
    push.set_name(legion.group_name());
    sendToAll(push, true);
}

void LegionWar::enter(WarFighter& self, const msg::msgc13000&, msg::msgs13000& reply) {
    if (isOut(self)) refuse(kOutOfWar);
    msg::legionmap& map = *reply.mutable_map();
    fillMap(map, self);
    map.set_map_type(kMapType);
    map.set_map_level(kMapLevel);
    for (const auto& effect : strategies.effects()) *map.add_junce_list() = effect;
    box.addTo(map);
    map.set_luoyang_owner_id(m_capitalOwner);
    countCities();
    points.sendRankingSoon();
}

void LegionWar::addStandings(msg::msgs13519& out, int64_t legionId) const {
    addLegions(out, legionId);
    std::vector<msg::legionrole> roles = allRoles();
    std::ranges::stable_sort(roles, std::greater(), &msg::legionrole::score);
    int rank = 0;
    for (const msg::legionrole& role : roles) {
        auto& entry = *out.mutable_role_rank_info()->add_role_list();
        entry.set_id(role.base().id());
        entry.set_name(role.base().name());
        entry.set_icon(static_cast<int>(role.base().icon()));
        if (const auto lord = findLord(role.base().id())) entry.set_level(lord->level);
        entry.set_group_name(legionName(role.group_id()));
        entry.set_value(role.score());
        // Roles without points get rank 0 and don't use up a number. Equal scores get different
        // ranks, in the order of allRoles, which the stable sort keeps: 30, 30 and 0 give 1, 2 and
        // 0.
        entry.set_rank(role.score() > 0 ? ++rank : 0);
    }
}

// --- the clock

// The order matters, because several parts use the same random numbers.
void LegionWar::tick() {
    // sendChanges comes last, so that it sends what the other parts have changed in the same tick.
    runGuarded([this] { refills.tick(); }, [this] { defences.tick(); }, [this] { tickMarches(); },
               [this] { buildings.tick(); }, [this] { tickSieges(); }, [this] { tickComputer(); },
               [this] { box.tick(); }, [this] { stores.tick(); }, [this] { shop.tick(); }, [this] { tickMembers(); },
               [this] { strategies.tick(); }, [this] { points.tick(); }, [this] { rest(); }, [this] { sendChanges(); });
    // The last tick still runs the parts above, so marches due by then are handled before finish
    // is called.
    if (now() < m_fightTime + kLength) return;
    finish();
    settlement.pay();
}
