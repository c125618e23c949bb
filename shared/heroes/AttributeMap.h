#pragma once

#include <map>
#include <utility>
#include <vector>

// Attribute ids and values, for example the bonuses of a HeroSource.
using AttributeMap = std::map<int, double>;

// The attributes of a skill in a table. If an attribute occurs several times, only its last value counts.
inline AttributeMap skillAttr(const std::vector<std::pair<int, double>>& row) {
    AttributeMap attrs;
    for (const auto& [id, value] : row) attrs[id] = value;
    return attrs;
}
