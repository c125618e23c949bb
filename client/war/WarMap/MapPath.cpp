/*
 * Searches the road network of a war in two manners. For a march, getPath() picks the rules, and
 * find() hands the cities and the costs to findMarchWay(). The other two functions collect cities
 * by their own breadth-first search: getMapAroundCity() heeds owners and protection, while
 * getAroundCityList() counts only steps.
 */
#include "WarMap/MapPath.h"

#include <algorithm>
#include <deque>
#include <map>

#include "WarMap/WarMap.h"

std::optional<MapPath> MapPath::getPath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    const LegionCity* to = map.getCity(toId);
    const bool isOpened = to && !to->isOur() && map.isUsedOnCity(LegionStrategyType::kQiangXi, toId);
    return isOpened ? getMapJicePath(map, fromId, toId, transType) : getMapPath(map, fromId, toId, transType);
}

std::optional<MapPath> MapPath::getMapPath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    return find(map, fromId, toId, transType, false);
}
std::optional<MapPath> MapPath::getMapJicePath(const WarMap& map, int fromId, int toId, LegionTransType transType) {
    return find(map, fromId, toId, transType, true);
}

std::optional<MapPath> MapPath::find(const WarMap& map, int fromId, int toId, LegionTransType transType, bool isJice) {
    const MarchCosts costs = map.getMarchCosts(transType, toId, isJice);
    std::optional<MarchWay> way = findMarchWay(fromId, toId, costs.steps, isJice, [&map](int id) {
        const LegionCity* city = map.getCity(id);
        return city ? MarchCity{&city->getNeighborhood(), city->isOur()} : MarchCity{};
    });
    if (!way) return std::nullopt;
    // The costs are kept with the way, so that duration and price follow the same rules as the
    // search.
    return MapPath(std::move(*way), costs);
}

std::vector<int> MapPath::getMapAroundCity(const WarMap& map, int fromId, std::optional<LegionBuildType> buildType) {
    std::vector<int> around;
    std::map<int, bool> reached{{fromId, false}};  // the value is true if the city is a possible target
    for (std::deque<int> open{fromId}; !open.empty(); open.pop_front()) {
        const LegionCity* city = map.getCity(open.front());
        // A city that isn't ours can be reached but not crossed. Without `buildType`, if 1 and 2
        // are ours, 3 is unprotected and the road goes 1, 2, 3, 4, the search from 1 finds 2 and 3
        // but not 4.
        if (!city || !city->isOur()) continue;
        for (const int next : city->getNeighborhood()) {
            const LegionCity* neighbour = map.getCity(next);
            const bool isOpen = neighbour && (neighbour->isOur() || (!buildType && !neighbour->isProtected()));
            // emplace() refuses a known city, so none is queued twice and the start keeps its
            // false. Our cities without the wanted building are stored as false, too, but the
            // search still goes on through them.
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
        // The list is also the queue: `begin` to `end` is the ring found last. On a chain 1, 2, 3,
        // depth 1 gives {1, 2} and depth 2 adds 3.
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
