#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/Node.h"

// Zooms a large node with two fingers, about the point between them.
class DragScale {
public:
    struct Limits {
        Size min;         // what the node always covers
        Size max;         // the largest that it gets
        float scale = 0;  // to begin with; 0: the largest
    };
    DragScale(Node& node, const Limits& limits);

    bool isEnable() const { return m_enabled; }
    void setEnable(bool enable) { m_enabled = enable; }
    void setScaleHandler(std::function<void(float)> handler) { m_onScale = std::move(handler); }
    void refreshNode(Vec center, float scale);  // a point of the screen stays in place

    void onTouchesBegan(const std::vector<Touch>& touches);
    void onTouchesMoved(const std::vector<Touch>& touches);
    void onTouchesEnded(const std::vector<Touch>& touches);

private:
    float spread() const;

    Node& m_node;
    Size m_min;
    float m_smallest, m_largest, m_scale;
    std::map<int, Vec> m_touches;
    Vec m_center;
    float m_spread = 0;
    bool m_enabled = true;
    std::function<void(float)> m_onScale;
};
