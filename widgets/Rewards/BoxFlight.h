#pragma once

#include <functional>

class Node;

// Shows a new box in the middle of the screen and lets it fly to `target`. If `target` has been removed before the box
// arrives, `done` isn't called.
void flyBox(int quality, Node& target, float factor = 1, std::function<void()> done = nullptr);
