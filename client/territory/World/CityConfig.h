#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The cities of the world map.
struct CityConfig : Table<CityConfig> {
    int id = 0;
    std::string name;
    int type = 0, begin_level = 0, Max_level = 0, zorder = 0;
    std::vector<int> neighborhood;  // the cities that it has roads to
    static void bind(Columns<CityConfig>& c) {
        c("num", &CityConfig::id)("name", &CityConfig::name)("type", &CityConfig::type);
        c("begin_level", &CityConfig::begin_level)("Max_level", &CityConfig::Max_level)("zorder", &CityConfig::zorder);
        c("neighborhood", &CityConfig::neighborhood);
    }
};
