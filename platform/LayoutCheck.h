#pragma once

#include <string>
#include <vector>

class Node;

// What a player would see as untidy in a tree: texts that cover each other, stick out of their button or of the whole,
// or run under a button; buttons that cover each other. One line for each, to be logged or to fail a test.
std::vector<std::string> findUntidy(const Node& root);
