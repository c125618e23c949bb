#pragma once

#include <map>
#include <utility>
#include <vector>

// Bonuses by attribute id, as every source of them hands them to the heroes.
using AttributeMap = std::map<int, double>;

// Those of a skill's row: one value for each attribute, the last that is named.
inline AttributeMap skillAttr(const std::vector<std::pair<int, double>>& row) {
    AttributeMap attrs;
    for (const auto& [id, value] : row) attrs[id] = value;
    return attrs;
}
