/*
 * Wraps the server's messages about troops, marches and cities in objects that the map code can
 * query. A WorldCity holds one constant message, shared by its copies, and most getters read it
 * when called; only the buildings are parsed in advance. To change a city, the caller copies the
 * message from getInfo(), edits the copy and builds a new WorldCity from it. Questions about
 * sides, searches, copper and output bonuses go to WorldMapManager, so their answers can change
 * while the city's message stays the same.
 */
#include "World/WorldCity.h"

#include <algorithm>
#include <numeric>

#include "Player/SecondsUntil.h"
#include "Util/FindIn.h"
#include "World/WorldMapManager.h"
#include "proto/Map.pb.h"
#include "shared/war/CityConfig.h"

namespace {

// A city without an owner has the owner id 0. The check for a positive id keeps it from counting
// as the player's while the player id is 0 too.
bool isPlayer(int64_t id) { return id > 0 && id == GamePlayer::instance().getPlayerID(); }

// Each troop is stored under its position. If two armies name the same position, emplace() keeps
// the first one.
WorldTroops troopsIn(const google::protobuf::RepeatedPtrField<msg::msgarmy>& armies) {
    WorldTroops troops;
    for (const msg::msgarmy& army : armies) troops.emplace(army.pos(), WorldTroop(army));
    return troops;
}

}  // namespace

WorldTroop::WorldTroop(const msg::msgarmy& info)
    : uid(info.id()),
      ownerId(info.owner_id()),
      heroId(info.card_type()),
      pos(info.pos()),
      level(info.level()),
      star(info.star()),
      power(info.fight_power()),
      hp(info.cur_hp()),
      maxHp(info.max_hp()) {}

// ---------------------------------------------------------------- marches

MarchArmy::MarchArmy(const msg::msgmapobject& info)
    : id(info.id()),
      ownerId(info.owner_id()),
      fromCity(info.from_city()),
      toCity(info.to_city()),
      startTime(info.start_time()),
      endTime(info.end_time()),
      speedUpTime(info.speed_up_time()),
      reserve(info.force_num()),
      troops(troopsIn(info.army_list())) {}

bool MarchArmy::isMy() const { return isPlayer(ownerId); }
bool MarchArmy::isOur() const { return WorldMapManager::instance().isOur(ownerId); }
bool MarchArmy::isEnemyToMyCity() const {
    const WorldCity* city = WorldMapManager::instance().getCity(toCity);
    // A target city that isn't loaded gives false. Marches of the player and his side don't count,
    // even though they also go to his city.
    return city && city->isMy() && !isOur();
}
int64_t MarchArmy::getLeftTime() const { return secondsUntil(endTime); }
int64_t MarchArmy::getTotalHp() const {
    // The start value fixes the type of the sum. With a plain 0, the total would be cut to an int
    // after each step. The reserve soldiers of the march aren't included.
    return std::accumulate(troops.begin(), troops.end(), int64_t{0},
                           [](int64_t sum, const auto& troop) { return sum + troop.second.hp; });
}

// ---------------------------------------------------------------- cities

WorldCity::WorldCity(const msg::msgcity& info) : m_info(std::make_shared<const msg::msgcity>(info)) {
    for (const msg::msgbuilding& record : info.building_list()) {
        WorldBuild build{
            .pos = record.pos(), .level = record.level(), .type = static_cast<BuildType>(record.building_type())};
        // The message gives only the start of an upgrade, so the end is the start plus the
        // duration of the next level: a start at 1000 and a duration of 300 give 1300. Without a
        // row for the next level, endTime stays 0 and the building counts as idle.
        const auto next = record.level_up_state() > 0 ? build.getNext() : nullptr;
        if (next) build.endTime = record.level_up_start_time() + next->time;
        m_builds[build.pos] = build;
    }
}

int WorldCity::getCityId() const { return m_info->city_id(); }
const std::string& WorldCity::getNameOf(int cityId) {
    // Static because the function returns a reference, which must stay valid after the call.
    static const std::string none;
    const auto row = CityConfig::find(cityId);
    return row ? row->name : none;
}
int WorldCity::getLevel() const { return m_info->level(); }
int64_t WorldCity::getOwnerId() const { return m_info->owner_id(); }
bool WorldCity::isMy() const { return isPlayer(getOwnerId()); }
bool WorldCity::isOur() const { return WorldMapManager::instance().isOur(getOwnerId()); }
bool WorldCity::isMyMainCity() const {
    const WorldRole* own = isMy() ? WorldMapManager::instance().getMainRole() : nullptr;
    return own && own->mainCity == getCityId();
}
// The player's side needs no search. For other cities the answer lasts until the owner changes,
// when WorldMapManager::setCity() forgets the search.
bool WorldCity::isKnown() const { return isOur() || WorldMapManager::instance().isSearched(getCityId()); }
CityState WorldCity::getState() const { return static_cast<CityState>(m_info->fighting_state()); }
int64_t WorldCity::getReportId() const { return m_info->report_id(); }
bool WorldCity::isAutoUpgrade() const { return m_info->auto_times() > 0; }
bool WorldCity::isAutoFill() const { return m_info->auto_change_force(); }

const WorldBuild* WorldCity::getBuild(int pos) const { return findIn(m_builds, pos); }

bool WorldCity::isCanUpgrade(const WorldBuild& build) const {
    const auto next = build.getNext();
    // The main building isn't limited by the city level, but the others must be below it. In a
    // city of level 5, a building of level 4 can go up to 5 and then has to wait.
    const bool isAllowed = build.pos == kMainBuild || build.level < getLevel();
    // One running upgrade blocks all plots of the city. The end time isn't compared with the
    // clock, so the block lasts until a message brings a new building list.
    const bool isBusy = std::ranges::any_of(m_builds, [](const auto& entry) { return entry.second.endTime > 0; });
    return next && isAllowed && !isBusy && WorldMapManager::instance().getCopper() >= next->cost;
}

std::vector<WorldCity::Stg> WorldCity::getStgList() const {
    std::vector<Stg> all;
    for (const msg::msgcitystate& state : m_info->state_list()) {
        // The message still lists stratagems that have ended since it arrived. Checking the time
        // here makes the list shrink without a new message, which WorldMapManager::tick() relies
        // on.
        if (secondsUntil(state.end_time()) > 0)
            all.push_back({static_cast<JiCeState>(state.state()), state.end_time()});
    }
    return all;
}
bool WorldCity::hasStg(JiCeState state) const { return std::ranges::count(getStgList(), state, &Stg::state) > 0; }

WorldTroops WorldCity::getTroops() const { return troopsIn(m_info->army_list()); }
WorldTroops WorldCity::getRoleTroop(int64_t playerId) const {
    WorldTroops troops = getTroops();
    // Works on a copy, and the remaining troops keep their positions in the city as keys.
    std::erase_if(troops, [playerId](const auto& entry) { return entry.second.ownerId != playerId; });
    return troops;
}

WorldCity::Guard WorldCity::getGuard() const {
    Guard guard;
    for (const msg::msgarmy& army : m_info->army_list()) {
        if (army.cur_hp() <= 0) continue;
        ++guard.count;
        guard.hp += army.cur_hp();
    }
    return guard;
}

double WorldCity::getReserveHp() const { return m_info->reserve_force_num(); }

WorldCity::Product WorldCity::getProduct() const {
    Product sum;
    for (const auto& [pos, build] : m_builds) {
        const auto row = build.getConfig();
        if (!row) continue;
        const double factor = WorldMapManager::instance().getOutputFactor(build.type);
        // Each building is rounded down before it is added. With a factor of 1.15, two buildings
        // that give 10 each add 11 + 11 = 22, not 23.
        const auto raised = [factor](int value) { return static_cast<int64_t>(value * factor); };
        sum.soldiers += raised(row->soldiers);
        sum.food += raised(row->food);
        sum.copper += raised(row->copper);
    }
    return sum;
}

std::vector<MarchArmy> WorldCity::getDefenceQueue() const {
    // Makes a MarchArmy from each message and keeps the server's order, which matters because the
    // first army is the one that is fighting.
    return {m_info->guard_list().begin(), m_info->guard_list().end()};
}
std::vector<MarchArmy> WorldCity::getAttackQueue() const {
    return {m_info->attack_list().begin(), m_info->attack_list().end()};
}
