#pragma once

#include <string>

#include "shared/lord/DrumTables.h"

class Node;

// Functions that show a level of the war drum (战鼓).

std::string drumNameOf(const DrumConfig& row);  // for example "黄金战鼓 IV"; the highest level has no numeral
// Fills the nodes `drumkuang` with the picture of the drum and `drumname` with its name.
void showDrum(const Node& place, const DrumConfig& row);
