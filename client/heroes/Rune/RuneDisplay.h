#pragma once

#include <vector>

class Node;
class RuneItemModel;

// What a rune is and gives, in a part of a layout: `item`, `name` and `des`, its attributes in `property1` and
// `property2`, its skills in `skill1` and `skill2`, or `noskill`.
void showRune(Node& block, const RuneItemModel& rune);
// The skills alone: in each the cell `icon`, its `title` and, where there is one, the `text` that describes it.
void showRuneSkills(const Node& block, const std::vector<int>& ids);
