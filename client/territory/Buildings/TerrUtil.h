#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "Util/Number.h"

class Node;
class Sprite;
class TerrBuild;

namespace TerrUtil {
// Adds up the amounts by item id. `ids` and `counts` are parallel lists. If one is longer, its surplus is ignored.
template <class Ids, class Counts>
std::map<int, int64_t> sumsOf(const Ids& ids, const Counts& counts) {
    std::map<int, int64_t> sums;
    for (int i = 0; i < std::min(ids.size(), counts.size()); ++i) sums[ids[i]] += Number::toAmount(counts[i]);
    return sums;
}

// Writes a requirement into the child "condition1", "condition2" ... of the panel. The colour shows whether it is met.
void colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value);
void hideCondText(Node& panel);
void setBuildingImage(Sprite& image, const TerrBuild& build);
}  // namespace TerrUtil
