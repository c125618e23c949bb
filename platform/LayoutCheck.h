#pragma once

#include <string>
#include <vector>

#include "platform/Geometry.h"

class Node;

// What a player would see as untidy in a tree: texts and buttons that cover each other, texts that stick out of their
// button, rows and texts that stick out of the whole. One line for each, to be logged or to fail a test.
std::vector<std::string> findLayoutProblems(const Node& root);

// The buttons that are seen in a tree, but can't be tapped: nobody has given them a touch, or something else takes it.
std::vector<std::string> findUntappableButtons(const Node& root);

// The node that a finger there would reach: the wanted one, one in or around it, or what covers it.
const Node* findTouched(const Node& node, Vec point, const Node& wanted);
