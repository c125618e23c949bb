#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/TableRows.h"

// What stands in a town of the open world.
enum class BuildType {
    kNone = 0,
    kDwelling = 1,
    kFarmland = 2,
    kMarket = 3,
    kGovernment = 4  // the governor's mansion, whose level is the town's
};

// Where: ten plots and the mansion.
enum BuildPos {
    kBuild1 = 1,
    kBuild10 = 10,
    kMainBuild = 11
};

// A level of a building in a town: type * 100 + level. What it yields is for each hour.
struct MapBuildingConfig : Table<MapBuildingConfig> {
    int id = 0;
    std::string name;
    int cost = 0, time = 0;  // in copper and seconds; of the first level of the mansion 0
    int soldiers = 0, food = 0, copper = 0;
    FIELDS(id, name, cost, time, soldiers, food, copper);

    // Null above the highest level.
    static const MapBuildingConfig* of(BuildType type, int level) {
        return find(keyOf(static_cast<int>(type), 100, level));
    }
};

// The land of each town, for both sizes of the map.
struct WorldCeilsConfig : Table<WorldCeilsConfig> {
    int id = 0;
    std::vector<int> ceilList;  // as in CeilsConfig
    FIELDS(id, ceilList);
};

// What both sides of the wire reckon with.
namespace WorldRules {

inline constexpr int kMaxSpeedUpTime = 3;  // of one march
inline constexpr int kTroops = 6;          // of a lord in a town, and in a march

inline int numberOf(const char* name) { return static_cast<int>(ArgConfig::getNumber(name)); }

// Seconds to the next town.
inline int marchTime(bool isToOurs) { return numberOf(isToOurs ? "match_march_home" : "match_march"); }
inline int64_t marchFood(int64_t soldiers) { return (soldiers + 39) / 40; }
// From the beginning to the end, and after the use of a stratagem to its next.
inline int matchTime() { return numberOf("match_time"); }
inline int planPause() { return numberOf("match_plan_pause"); }

}  // namespace WorldRules
