#pragma once

#include <string>

#include "Drum/DrumTables.h"

class Node;

// How a war drum of a level is shown.

std::string drumNameOf(const DrumConfig& row);  // "黄金战鼓 IV"; the highest has no numeral
// Fills what stands there: `drumkuang`, the drum in the colours of its grade, and `drumname`.
void showDrum(const Node& place, const DrumConfig& row);
