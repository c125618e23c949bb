#pragma once

#include <functional>

#include "platform/Node.h"

// Moves a map node with one finger. After a quick drag the map slides on for a while. The node always covers the
// screen.
class SlideAction {
public:
    explicit SlideAction(Node& node) : m_node(node) {}

    bool isEnable() const { return m_enabled; }
    void setEnable(bool enable);
    void setSlideHandler(std::function<void(Vec)> handler) { m_onSlide = std::move(handler); }

    void onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();
    void update(float dt);

private:
    Vec moveTo(Vec position);

    Node& m_node;
    std::function<void(Vec)> m_onSlide;
    bool m_enabled = true, m_touched = false;
    Vec m_current, m_previous, m_origin;
    double m_currentTime = 0, m_previousTime = 0;
    Vec m_speed;  // while sliding, in units per second
};
