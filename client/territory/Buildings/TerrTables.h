#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Buildings/TerrTypes.h"
#include "Metadatas/TableRows.h"

using TerrCondition = std::pair<TerrConditionType, int>;

// One level of something that is upgraded, and what reaching it takes.
struct TerrLevelRow {
    int id = 0;
    std::string name, desp;
    int64_t uptime = 0;  // in seconds
    std::vector<std::pair<int, int64_t>> upcost;
    std::vector<TerrCondition> upcondition;

    FIELDS(id, name, desp, uptime, upcost, upcondition);
};

// A level of a building.
struct TerrBuildConfig : Table<TerrBuildConfig>, TerrLevelRow {
    static const TerrBuildConfig* of(int building, int level) {
        return find(keyOf(keyOf(1, 100, building), 100, level));
    }

    std::vector<std::pair<int, int64_t>> build_num;  // what it yields
    std::vector<int> atrr_id;                        // what it gives to heroes, side by side
    std::vector<double> atrr_num;
    MORE_FIELDS(TerrLevelRow, build_num, atrr_id, atrr_num);
};

// The buildings of every territory.
struct TerrBuildTypeConfig : Table<TerrBuildTypeConfig> {
    int id = 0;
    TerrBuildType build_type = TerrBuildType::kNone;
    int index = 1;      // among the buildings of its type
    int config_id = 0;  // its first level; the last two digits are the level with which it opens
    int sec_func = 0;   // it has a feature of its own
    std::string type_name;
    int max_level = 0;
    std::string pic;
    std::string panel;  // of its feature
    // Of those that are nothing but the way to a feature.
    std::string name;
    int open_level = 0;

    static const TerrBuildTypeConfig* findBy(TerrBuildType type, int index);

    FIELDS(named("uid", id), build_type, index, config_id, sec_func, type_name, max_level, pic, name, panel,
           open_level);
};

// The build queues that a player can have, with their rents in diamonds.
struct TerrBuildQueueConfig : Table<TerrBuildQueueConfig> {
    int id = 0;
    int one_day = 0, seven_day = 0;
    std::vector<TerrCondition> upcondition;
    FIELDS(id, one_day, seven_day, upcondition);
};
