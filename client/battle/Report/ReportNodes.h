#pragma once

#include "Report/Report.h"

class Node;

// What is left of how many men, in a label and a bar.
void showSoldiers(const Node& view, const std::string& label, const std::string& bar, int64_t left, int64_t total);

// A side of a fight, in the nodes that a layout has for it. Men who were beaten pale, where they are
// shown as one.
struct ReportSideNodes {
    const char *name, *legion, *hp, *bar, *men = nullptr;
};
void showSide(const Node& view, const ReportSideNodes& nodes, const ReportSide& side);
