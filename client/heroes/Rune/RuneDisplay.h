#pragma once

#include <vector>

class Node;
class RuneItemModel;

// Shows a rune (符石) in a part of a layout: `item`, `name` and `des`, its attributes in `property1` and `property2`,
// and its skills in `skill1` and `skill2`. A rune without skills shows `noskill`.
void showRune(Node& block, const RuneItemModel& rune);
// Shows only the skills. Each has the cell `icon`, the name `title` and optionally the description `text`.
void showRuneSkills(const Node& block, const std::vector<int>& ids);
