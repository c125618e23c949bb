#pragma once

#include "Territory/TerrTables.h"

enum class TerrTechnType {
    kMilitary = 1  // strengthens troops
};

// How the values of a technology are read.
enum class TerrTechnAttrType {
    kNumber = 1,
    kPercent = 2,  // a fraction
    kRange = 3     // it gives nothing to heroes
};

// The technologies of the academy: a digit for the type, two for the layer, two for the place in it.
struct TerrTechnsConfig : Table<TerrTechnsConfig> {
    int id = 0;
    TerrTechnType type = TerrTechnType::kMilitary;
    int layer = 1, index = 1, max_level = 1;
    std::string icon, desp;
    TerrTechnAttrType attr_type = TerrTechnAttrType::kNumber;
    std::vector<double> attr;  // from level 0 on
    int affect_type = 0;       // the troops that it strengthens; 0: all
    int affect_id = 0;         // the attribute
    static void bind(Columns<TerrTechnsConfig>& c) {
        using Row = TerrTechnsConfig;
        c("id", &Row::id)("type", &Row::type)("layer", &Row::layer)("index", &Row::index)("icon", &Row::icon);
        c("max_level", &Row::max_level)("desp", &Row::desp)("attr_type", &Row::attr_type)("attr", &Row::attr);
        c("affect_type", &Row::affect_type)("affect_id", &Row::affect_id);
    }
};

// Their levels: 50000000 + technology * 100 + level. Level 0 says what makes a technology known at all. A condition is
// a layer and the sum of its levels, or 0 and the academy's level.
struct TerrTechnQueueConfig : Table<TerrTechnQueueConfig>, TerrLevelRow {
    static void bind(Columns<TerrTechnQueueConfig>& c) { bindLevel(c); }
};
