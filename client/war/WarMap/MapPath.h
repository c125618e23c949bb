#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "shared/war/LegionMapUtil.h"

class WarMap;

// Prices and durations of marches in a war.
struct MarchCosts {
    double ownCity = 1, enemyCity = 1;  // length of a step into one of our cities, and into any other city
    // Seconds per unit of length. Food per unit of length and per soldier or unit of ore.
    double time = 0, food = 0;
    double oreTime = 0, oreFood = 0;
    double planTime = 0, planFood = 0;  // for the way that the legion strategy 暗度陈仓 has opened
};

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

    const std::vector<int>& getCitys() const { return m_path; }  // from the start to the target
    double getDistance() const { return m_distance; }
    // Returns seconds, rounded up. In the decisive phase (决战) of the legion war, soldiers march faster.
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
