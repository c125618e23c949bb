#pragma once

#include <algorithm>
#include <typeinfo>
#include <vector>

#include "LogError.h"
#include "platform/TypeName.h"

// Returns the cities that a road connects with this one. `City` is the table of a war's map. A city that the table
// lacks is logged and left out, because it would stop the whole war.
template <class City>
std::vector<int> roadsOf(const City& city) {
    std::vector<int> roads = city.neighborhood;
    std::erase_if(roads, [](int next) {
        if (City::find(next)) return false;
        logError(typeName(typeid(City)), "has no row", next);
        return true;
    });
    return roads;
}
