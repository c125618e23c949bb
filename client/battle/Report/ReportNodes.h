#pragma once

#include "Report/Report.h"

class Node;

// Shows the remaining and the initial number of soldiers in a label and a bar.
void showSoldiers(const Node& view, const std::string& label, const std::string& bar, int64_t left, int64_t total);

// The names of the nodes that show one side of a fight. `men` is an optional picture of the soldiers. It becomes pale
// if no soldiers are left.
struct ReportSideNodes {
    const char *name, *legion, *hp, *bar, *men = nullptr;
};
void showSide(const Node& view, const ReportSideNodes& nodes, const ReportSide& side);
