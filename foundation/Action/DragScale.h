#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/Node.h"

// Zooms a map node with two fingers, about the point between them: from the size that just covers the screen to the
// node's own.
class DragScale {
public:
    explicit DragScale(Node& node, float scale = 1);

    bool isEnable() const { return m_enabled; }
    void setEnable(bool enable) { m_enabled = enable; }
    void setScaleHandler(std::function<void(float)> handler) { m_onScale = std::move(handler); }
    void refreshNode(Vec center, float scale);  // this point of the screen stays in place

    void onTouchesBegan(const std::vector<Touch>& touches);
    void onTouchesMoved(const std::vector<Touch>& touches);
    void onTouchesEnded(const std::vector<Touch>& touches);

private:
    float limit(float scale) const;
    float spread() const;

    Node& m_node;
    std::map<int, Vec> m_touches;
    Vec m_center;
    float m_spread = 0;
    bool m_enabled = true;
    std::function<void(float)> m_onScale;
};

// The nearest place to the wanted one where the node covers the screen.
Vec coverScreen(const Node& node, Vec position);
