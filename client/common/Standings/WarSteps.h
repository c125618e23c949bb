#pragma once

#include <string>
#include <vector>

class Node;

// The phases of a war or a tournament in a row. Finished phases have a tick, the current phase is bright, and the path
// between the phases is golden up to the current one. The layout contains them as `step1`, `step2` …, each with a
// WarStep and a `road` to the previous phase.
namespace WarSteps {
void name(const Node& view, const std::vector<std::string>& words);
void show(const Node& view, int now);  // current phase, from 1; 0: not started
}  // namespace WarSteps
