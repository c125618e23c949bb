#include "WarMap/MapPath.h"

#include <algorithm>
#include <deque>
#include <map>

#include "Metadatas/ArgConfig.h"
#include "Util/Number.h"
#include "WarMap/WarMap.h"
#include "shared/war/LegionMapTables.h"

namespace {

// The previous city on the way to each reached city.
using Origins = std::map<int, int>;

// Returns the way from the start to the target, or an empty list if there is none.
std::vector<int> wayTo(int toId, int fromId, const Origins& origins) {
    if (!origins.contains(toId)) return {};
    std::vector<int> way{toId};
    while (way.back() != fromId) way.push_back(origins.at(way.back()));
    std::ranges::reverse(way);
    return way;
}

}  // namespace

MapPath::MapPath(const WarMap& map, std::vector<int> path, LegionTransType transType, bool isJice)
    : m_map(&map), m_path(std::move(path)), m_transType(transType), m_isJice(isJice) {
    m_isToBattle = !map.getCity(m_path.back())->isOur();
    const MarchCosts costs = map.getMarchCosts();
    for (size_t i = 1; i < m_path.size(); ++i)
        m_distance += map.getCity(m_path[i])->isOur() ? costs.ownCity : costs.enemyCity;
}

std::optional<MapPath> MapPath::getPath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    const LegionCity* to = map.getCity(toId);
    const bool isOpened = to && !to->isOur() && map.isUsedOnCity(LegionStrategyType::kQiangXi, toId);
    return isOpened ? getMapJicePath(map, fromId, toId, transType) : getMapPath(map, fromId, toId, transType);
}

std::optional<MapPath> MapPath::getMapPath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    if (!map.getCity(fromId) || !map.getCity(toId)) return std::nullopt;
    Origins origins{{fromId, fromId}};
    for (std::deque<int> open{fromId}; !open.empty() && !origins.contains(toId); open.pop_front()) {
        for (const int next : map.getCity(open.front())->getNeighborhood()) {
            const LegionCity* city = map.getCity(next);
            if (!city || (next != toId && !city->isOur())) continue;
            if (origins.emplace(next, open.front()).second) open.push_back(next);
        }
    }
    std::vector<int> way = wayTo(toId, fromId, origins);
    if (way.empty()) return std::nullopt;
    return MapPath(map, std::move(way), transType, false);
}

std::optional<MapPath> MapPath::getMapJicePath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    if (!map.getCity(fromId) || !map.getCity(toId)) return std::nullopt;
    const MarchCosts costs = map.getMarchCosts();
    Origins origins{{fromId, fromId}};
    std::map<int, double> spent{{fromId, 0}};
    for (std::deque<int> open{fromId}; !open.empty();) {
        const int id = open.front();
        open.pop_front();
        const LegionCity& city = *map.getCity(id);
        for (const int next : city.getNeighborhood()) {
            const LegionCity* neighbour = map.getCity(next);
            if (!neighbour) continue;
            const double cost = spent[id] + (city.isOur() && neighbour->isOur() ? costs.ownCity : costs.enemyCity);
            const auto [known, isNew] = spent.emplace(next, cost);
            if (!isNew && known->second <= cost) continue;
            known->second = cost;
            origins[next] = id;
            if (std::ranges::find(open, next) == open.end()) open.push_back(next);
        }
    }
    std::vector<int> way = wayTo(toId, fromId, origins);
    if (way.empty()) return std::nullopt;
    return MapPath(map, std::move(way), transType, true);
}

std::vector<int> MapPath::getMapAroundCity(const WarMap& map, int fromId, std::optional<LegionBuildType> buildType) {
    std::vector<int> around;
    std::map<int, bool> reached{{fromId, false}};  // the value is true if the city is a possible target
    for (std::deque<int> open{fromId}; !open.empty(); open.pop_front()) {
        const LegionCity* city = map.getCity(open.front());
        if (!city || !city->isOur()) continue;
        for (const int next : city->getNeighborhood()) {
            const LegionCity* neighbour = map.getCity(next);
            const bool isOpen = neighbour && (neighbour->isOur() || (!buildType && !neighbour->isProtected()));
            if (!isOpen || !reached.emplace(next, !buildType || neighbour->getBuildType() == *buildType).second)
                continue;
            open.push_back(next);
        }
    }
    for (const auto& [id, city] : map.getAllCitys()) {
        const auto found = reached.find(id);
        const bool isOpened = !buildType && !city->isOur() && map.isUsedByOursOnCity(LegionStrategyType::kQiangXi, id);
        if ((found != reached.end() && found->second) || isOpened) around.push_back(id);
    }
    return around;
}

std::vector<int> MapPath::getAroundCityList(const WarMap& map, int cityId, int depth) {
    std::vector<int> around{cityId};
    for (size_t begin = 0; depth > 0; --depth) {
        const size_t end = around.size();
        for (; begin < end; ++begin) {
            const LegionCity* city = map.getCity(around[begin]);
            if (!city) continue;
            for (const int next : city->getNeighborhood()) {
                if (std::ranges::find(around, next) == around.end()) around.push_back(next);
            }
        }
    }
    return around;
}

int64_t MapPath::getCostTime() const {
    const MarchCosts costs = m_map->getMarchCosts();
    if (m_transType == LegionTransType::kMineral) return Number::ceilOrFloor(m_distance * costs.oreTime, true);
    double time = m_distance * (m_isToBattle && m_isJice ? costs.planTime : costs.time);
    if (m_isToBattle && m_map->isUsedOnCity(LegionStrategyType::kHuanBing, m_path.back()))
        time *= 1 + LegionWarPlanConfig::find(static_cast<int>(LegionStrategyType::kHuanBing))->arg.front();
    if (m_map->isToJueShengTime()) time *= ArgConfig::getNumber("legion_war_decisive_victory_march_proportion");
    return Number::ceilOrFloor(time, true);
}

double MapPath::getCostFood(int64_t resNum) const {
    const MarchCosts costs = m_map->getMarchCosts();
    const double each = m_transType == LegionTransType::kMineral ? costs.oreFood
                        : m_isJice                               ? costs.planFood
                                                                 : costs.food;
    return m_distance * static_cast<double>(resNum) * each;
}
