#pragma once

#include <string>
#include <vector>

class Node;

// The phases of a war or a tournament in a row. Finished phases have a tick, the current phase is bright, and the path
// between the phases is golden up to the current one. In the layout, the phases are the nodes `step1`, `step2` … Each
// of them includes the layout WarStep, and has a node `road` for the path from the previous phase.
namespace WarSteps {
void name(const Node& view, const std::vector<std::string>& words);
void show(const Node& view, int now);  // current phase, from 1; 0: not started
}  // namespace WarSteps
