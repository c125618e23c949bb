#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/TableRows.h"

enum class CityState {
    kNormal = 0,
    kInFighting = 1
};

// The buildings in a city of the world map.
enum class BuildType {
    kNone = 0,
    kDwelling = 1,
    kFarmland = 2,
    kMarket = 3,
    kGovernment = 4  // the governor's mansion; its level is the level of the city
};

// The places in a city: ten plots and the mansion.
enum BuildPos {
    kBuild1 = 1,
    kBuild10 = 10,
    kMainBuild = 11
};

// A level of a building in a city. Id: type * 100 + level. The production is per hour.
struct MapBuildingConfig : Table<MapBuildingConfig> {
    int id = 0;
    std::string name;
    int cost = 0, time = 0;  // in copper and seconds; 0 for the first level of the mansion
    int soldiers = 0, food = 0, copper = 0;
    FIELDS(id, name, cost, time, soldiers, food, copper);

    // Returns null if the level doesn't exist.
    static Found<MapBuildingConfig> of(BuildType type, int level) {
        return find(keyOf(static_cast<int>(type), 100, level));
    }
};

// The area of each city on the world map.
struct WorldCeilsConfig : Table<WorldCeilsConfig> {
    int id = 0;
    std::vector<int> ceilList;  // see CityCeils
    FIELDS(id, ceilList);
};

// Rules that the client and the development server share.
namespace WorldRules {

inline constexpr int kMaxSpeedUpTime = 3;  // how many times a march can be accelerated
inline constexpr int kTroops = 6;          // maximum number of heroes in a city or a march

inline int numberOf(const char* name) { return static_cast<int>(ArgConfig::getNumber(name)); }

// Returns the seconds for a march to a neighbouring city. isToOurs: the target belongs to the player's side.
inline int marchTime(bool isToOurs) { return numberOf(isToOurs ? "match_march_home" : "match_march"); }
inline int64_t marchFood(int64_t soldiers) { return (soldiers + 39) / 40; }
// Both in seconds: the duration of a match, and the time before a stratagem for a city can be used again.
inline int matchTime() { return numberOf("match_time"); }
inline int planPause() { return numberOf("match_plan_pause"); }
// True if a lord who held out for this time, in seconds, gets a war box and fame without a victory.
inline bool earnsBox(int64_t time) { return 4 * time >= matchTime(); }

}  // namespace WorldRules
