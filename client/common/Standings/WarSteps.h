#pragma once

#include <string>
#include <vector>

class Node;

// The phases of a war, or of a tournament, side by side: those that are over have a tick, the present one is bright,
// and the road between them is golden as far as it has come. A layout has them as `step1`, `step2` ..., each with a
// WarStep and a `road` to the one before it.
namespace WarSteps {
void name(const Node& view, const std::vector<std::string>& words);
void show(const Node& view, int now);  // from 1; 0: none yet
}  // namespace WarSteps
