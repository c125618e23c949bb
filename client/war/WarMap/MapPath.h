#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "WarMap/LegionMapUtil.h"

class WarMap;

// What ways cost in a war.
struct MarchCosts {
    double ownCity = 1, enemyCity = 1;  // the distance of a step into a city
    // Seconds for each unit of distance, and food for each of it and each soldier or ore.
    double time = 0, food = 0;
    double oreTime = 0, oreFood = 0;
    double planTime = 0, planFood = 0;  // on the way that a stratagem opens
};

// A way over the map of a war, and what it costs.
//
//   if (const auto path = MapPath::getPath(map, from, to, LegionTransType::kHp))
//       time.setText(formatTime("H:M:S", path->getCostTime()));
class MapPath {
public:
    // The one that a march takes: the cheapest over the whole map where kQiangXi holds on a city that isn't ours, else
    // the shortest through our own cities. Nothing when there is none.
    static std::optional<MapPath> getPath(const WarMap& map, int fromId, int toId, LegionTransType transType);
    static std::optional<MapPath> getMapPath(const WarMap& map, int fromId, int toId, LegionTransType transType);
    static std::optional<MapPath> getMapJicePath(const WarMap& map, int fromId, int toId, LegionTransType transType);

    // Where a formation may march from a city: our own cities that it can reach, those of others beside them, and those
    // that kQiangXi has opened. With a building: our own cities that have it.
    static std::vector<int> getMapAroundCity(const WarMap& map, int fromId,
                                             std::optional<LegionBuildType> buildType = std::nullopt);
    // All that are so many steps away or less, the city itself included.
    static std::vector<int> getAroundCityList(const WarMap& map, int cityId, int depth);

    const std::vector<int>& getCitys() const { return m_path; }  // from the first to the last
    double getDistance() const { return m_distance; }
    // Whole seconds. In the decisive phase soldiers march faster.
    int64_t getCostTime() const;
    double getCostFood(int64_t resNum) const;

private:
    MapPath(const WarMap& map, std::vector<int> path, LegionTransType transType, bool isJice);

    const WarMap* m_map;
    std::vector<int> m_path;
    LegionTransType m_transType;
    bool m_isJice, m_isToBattle;
    double m_distance = 0;
};
