#pragma once

#include "shared/territory/TerrTables.h"

enum class TerrTechnType {
    kMilitary = 1  // strengthens troops
};

// The format of a technology's values.
enum class TerrTechnAttrType {
    kNumber = 1,
    kPercent = 2,  // stored as a fraction: 0.08 is 8%
    kRange = 3     // heroes get nothing from this value
};

// The technologies of the academy. An id consists of the type (one digit), the layer (two digits) and the position in
// the layer (two digits).
struct TerrTechnsConfig : Table<TerrTechnsConfig> {
    int id = 0;
    TerrTechnType type = TerrTechnType::kMilitary;
    int layer = 1, index = 1, max_level = 1;
    std::string icon, desp;
    TerrTechnAttrType attr_type = TerrTechnAttrType::kNumber;
    std::vector<double> attr;  // values by level, from level 0
    int affect_type = 0;       // the troop type that gets the attribute; 0: all
    int affect_id = 0;         // id of the attribute
    FIELDS(id, type, layer, index, icon, max_level, desp, attr_type, attr, affect_type, affect_id);
};

// The levels of the technologies. A condition is either a layer and the sum of the levels in it, or 0 and the level of
// the academy. The condition in the row of level 0 unlocks the technology.
struct TerrTechnQueueConfig : Table<TerrTechnQueueConfig>, TerrLevelRow {
    static Found<TerrTechnQueueConfig> of(int techn, int level) {
        return find(keyOf(keyOf(5, 100000, techn), 100, level));
    }
};
