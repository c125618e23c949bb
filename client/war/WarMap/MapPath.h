#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "shared/war/LegionMapUtil.h"
#include "shared/war/MarchWay.h"

class WarMap;

// A way over the map of a war, with its duration and its price.
//
//   if (const auto path = MapPath::getPath(map, from, to, LegionTransType::kHp))
//       time.setString(formatTime("H:M:S", path->getCostTime()));
class MapPath {
public:
    // Returns the way that a march takes, or nothing if there is none. Usually, this is the shortest way through our
    // own cities (getMapPath). If the legion strategy 暗度陈仓 (kQiangXi) is active on a target that isn't ours, the
    // way can also lead through other cities (getMapJicePath).
    static std::optional<MapPath> getPath(const WarMap& map, int fromId, int toId, LegionTransType transType);
    static std::optional<MapPath> getMapPath(const WarMap& map, int fromId, int toId, LegionTransType transType);
    static std::optional<MapPath> getMapJicePath(const WarMap& map, int fromId, int toId, LegionTransType transType);

    // Returns the cities to which a way leads, without the start: our own cities, the cities beside them for which
    // isProtected() is false, and those that our legion has opened with the legion strategy kQiangXi. With `buildType`,
    // returns only our own cities with this building.
    static std::vector<int> getMapAroundCity(const WarMap& map, int fromId,
                                             std::optional<LegionBuildType> buildType = std::nullopt);
    // Returns all cities that are at most `depth` steps away, including the city itself.
    static std::vector<int> getAroundCityList(const WarMap& map, int cityId, int depth);

    const std::vector<int>& getCitys() const { return m_way.cities; }  // from the start to the target
    double getDistance() const { return m_way.length; }
    int64_t getCostTime() const { return m_costs.timeFor(m_way.length); }  // in seconds
    int64_t getCostFood(int64_t resNum) const { return m_costs.foodFor(m_way.length, resNum); }

private:
    MapPath(MarchWay way, const MarchCosts& costs) : m_way(std::move(way)), m_costs(costs) {}
    static std::optional<MapPath> find(const WarMap& map, int fromId, int toId, LegionTransType transType, bool isJice);

    MarchWay m_way;
    MarchCosts m_costs;
};
