#pragma once

#include <functional>

class Node;

// A new box appears in the middle of the screen and flies to the node where it will lie. Nothing more happens if that
// has gone by then.
void flyBox(int quality, Node& target, float factor = 1, std::function<void()> done = nullptr);
