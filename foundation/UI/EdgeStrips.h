#pragma once

#include <memory>

class Node;
class Scene;

// Short messages that answer no tap stand side by side at the lower edge of the screen, so that what they tell of stays
// free: what was paid, what has changed, the power that it brings. Each goes by itself.
void addEdgeStrip(Scene& scene, std::shared_ptr<Node> strip, int order);
// While this panel is shown there, and no dialog, they stand above it.
void keepEdgePanelFree(Node& panel);
