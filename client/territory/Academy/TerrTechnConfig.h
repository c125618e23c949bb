#pragma once

#include "Buildings/TerrTables.h"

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
    FIELDS(id, type, layer, index, icon, max_level, desp, attr_type, attr, affect_type, affect_id);
};

// Their levels. Level 0 says what makes a technology known at all. A condition is a layer and the sum of its levels, or
// 0 and the academy's level.
struct TerrTechnQueueConfig : Table<TerrTechnQueueConfig>, TerrLevelRow {
    static const TerrTechnQueueConfig* of(int techn, int level) {
        return find(keyOf(keyOf(5, 100000, techn), 100, level));
    }
};
