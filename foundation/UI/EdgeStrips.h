#pragma once

#include <memory>

class Node;
class Scene;

// Shows a short message at the lower edge of the screen, where it covers little, for example a gain of fight
// power. Several messages are placed side by side. The caller makes them disappear.
void addEdgeStrip(Scene& scene, std::shared_ptr<Node> strip, int order);
// The messages are placed above this panel while it is visible and no dialog is open.
void keepEdgePanelFree(Node& panel);
