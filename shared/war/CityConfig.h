#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The cities of the world map.
struct CityConfig : Table<CityConfig> {
    int id = 0;
    std::string name;
    int type = 0, begin_level = 0, Max_level = 0, zorder = 0;
    std::vector<int> neighborhood;  // cities that a road connects with this one
    FIELDS(named("num", id), name, type, begin_level, Max_level, zorder, neighborhood);
};
