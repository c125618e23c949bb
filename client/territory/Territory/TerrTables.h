#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Territory/TerrTypes.h"

using TerrCondition = std::pair<TerrConditionType, int>;

// One level of something that is upgraded, and what reaching it takes.
struct TerrLevelRow {
    int id = 0;
    std::string name, desp;
    int64_t uptime = 0;  // in seconds
    std::vector<std::pair<int, int64_t>> upcost;
    std::vector<TerrCondition> upcondition;

    template <class Row>
    static void bindLevel(Columns<Row>& c) {
        c("id", &TerrLevelRow::id)("name", &TerrLevelRow::name)("desp", &TerrLevelRow::desp);
        c("uptime", &TerrLevelRow::uptime)("upcost", &TerrLevelRow::upcost)("upcondition", &TerrLevelRow::upcondition);
    }
};

// A level of a building: 10000 + building * 100 + level.
struct TerrBuildConfig : Table<TerrBuildConfig>, TerrLevelRow {
    std::vector<std::pair<int, int64_t>> build_num;  // what it yields
    std::vector<int> atrr_id;                        // what it gives to heroes, side by side
    std::vector<double> atrr_num;
    static void bind(Columns<TerrBuildConfig>& c) {
        bindLevel(c);
        c("build_num", &TerrBuildConfig::build_num)("atrr_id", &TerrBuildConfig::atrr_id)("atrr_num",
                                                                                          &TerrBuildConfig::atrr_num);
    }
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

    static void bind(Columns<TerrBuildTypeConfig>& c) {
        using Row = TerrBuildTypeConfig;
        c("uid", &Row::id)("build_type", &Row::build_type)("index", &Row::index)("config_id", &Row::config_id);
        c("sec_func", &Row::sec_func)("type_name", &Row::type_name)("max_level", &Row::max_level)("pic", &Row::pic);
        c("name", &Row::name)("panel", &Row::panel)("open_level", &Row::open_level);
    }
};

// The build queues that a player can have, with their rents in diamonds.
struct TerrBuildQueueConfig : Table<TerrBuildQueueConfig> {
    int id = 0;
    int one_day = 0, seven_day = 0;
    std::vector<TerrCondition> upcondition;
    static void bind(Columns<TerrBuildQueueConfig>& c) {
        using Row = TerrBuildQueueConfig;
        c("id", &Row::id)("one_day", &Row::one_day)("seven_day", &Row::seven_day)("upcondition", &Row::upcondition);
    }
};
