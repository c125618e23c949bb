#pragma once

#include <memory>

class Node;

// Short messages stand side by side at the lower edge of the screen, so that what they tell of stays free: what was
// paid, that it has succeeded, the power that it brings. Each goes by itself.
void addEdgeStrip(Node& scene, std::shared_ptr<Node> strip, int order);
