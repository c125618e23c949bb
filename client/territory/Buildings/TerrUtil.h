#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "Util/Number.h"

class Node;
class Sprite;
class TerrBuild;

namespace TerrUtil {
// What a record yields, by item. Its two lists go side by side; one may be shorter.
template <class Ids, class Counts>
std::map<int, int64_t> sumsOf(const Ids& ids, const Counts& counts) {
    std::map<int, int64_t> sums;
    for (int i = 0; i < std::min(ids.size(), counts.size()); ++i) sums[ids[i]] += Number::toAmount(counts[i]);
    return sums;
}

// Writes a line of what something takes, called condition1, condition2 ...; what is missing stands out.
void colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value);
void hideCondText(Node& panel);
void setBuildingImage(Sprite& image, const TerrBuild& build);
}  // namespace TerrUtil
