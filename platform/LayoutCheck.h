#pragma once

#include <string>
#include <vector>

#include "platform/Geometry.h"

class Node;

// Finds faults that a player would see: texts and buttons that overlap, texts that stick out of their button or are cut
// off at the side of a list, and texts, buttons and groups that stick out of the root. Returns one message for each
// fault.
std::vector<std::string> findLayoutProblems(const Node& root);

// Finds visible buttons that can't be tapped, because they have no touch handler or another node covers them. Returns
// one message for each button.
std::vector<std::string> findUntappableButtons(const Node& root);

// Returns the node that a touch at this point would reach, or null. Nodes whose touch handler lets touches pass to the
// nodes below are skipped, except `wanted`, which the caller wants to touch, and the nodes in and around it.
const Node* findTouched(const Node& node, Vec point, const Node& wanted);
