#pragma once

#include <string>
#include <vector>

class Node;

// What a player would see as untidy in a tree: texts and buttons that cover each other, texts that stick out of their
// button, rows and texts that stick out of the whole. One line for each, to be logged or to fail a test.
std::vector<std::string> findUntidy(const Node& root);
