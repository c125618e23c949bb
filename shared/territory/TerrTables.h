#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/territory/TerrTypes.h"

using TerrCondition = std::pair<TerrConditionType, int>;

// A level of a building or a technology, and what the upgrade to this level requires.
struct TerrLevelRow {
    int id = 0;
    std::string name, desp;
    int64_t uptime = 0;  // duration of the upgrade in seconds
    std::vector<std::pair<int, int64_t>> upcost;
    std::vector<TerrCondition> upcondition;

    FIELDS(id, name, desp, uptime, upcost, upcondition);
};

// A level of a building. Heroes get the attributes `atrr_id` with the values `atrr_num`.
struct TerrBuildConfig : Table<TerrBuildConfig>, TerrLevelRow {
    static Found<TerrBuildConfig> of(int building, int level) {
        return find(keyOf(keyOf(1, 100, building), 100, level));
    }

    std::vector<std::pair<int, int64_t>> build_num;  // items that the building produces, and their amounts per minute
    std::vector<int> atrr_id;
    std::vector<double> atrr_num;
    MORE_FIELDS(TerrLevelRow, build_num, atrr_id, atrr_num);
};

// The buildings of a territory.
struct TerrBuildTypeConfig : Table<TerrBuildTypeConfig> {
    int id = 0;
    TerrBuildType build_type = TerrBuildType::kNone;
    int index = 1;  // number among the buildings of this type
    // Row of the first level; its last two digits are the level that the building has when it is unlocked.
    int config_id = 0;
    int sec_func = 0;  // 1: the building has a menu for its upgrade and its feature
    std::string type_name;
    int max_level = 0;
    std::string pic;
    std::string panel;  // module path of the feature's dialog
    // `name` and `open_level` are only for buildings that do nothing but open a feature.
    std::string name;
    int open_level = 0;

    static const TerrBuildTypeConfig* findBy(TerrBuildType type, int index);

    FIELDS(named("uid", id), build_type, index, config_id, sec_func, type_name, max_level, pic, name, panel,
           open_level);
};

// The build queues (建筑队列), with the rents for one day and seven days in diamonds.
struct TerrBuildQueueConfig : Table<TerrBuildQueueConfig> {
    int id = 0;
    int one_day = 0, seven_day = 0;
    std::vector<TerrCondition> upcondition;
    FIELDS(id, one_day, seven_day, upcondition);
};
