#pragma once

#include <memory>

#include "platform/Node.h"

// The flight of an arrow or a stone: from one point to another in a fixed time, under a constant pull downwards.
class Parabolic {
public:
    struct Info {
        float bx = 0, by = 0;  // from
        float ex = 0, ey = 0;  // to
        float time = 1;
        float av = 10;                  // the pull, in units per second squared
        std::weak_ptr<Node> arrowNode;  // moved and turned along the path
        float nodeAngle = 0;            // where its picture points by itself, counter-clockwise from the x axis
    };
    explicit Parabolic(Info info) : m_info(std::move(info)), m_point{m_info.bx, m_info.by} {}

    bool isFinish() const { return m_elapsed >= m_info.time; }
    Vec getCurPoint() const { return m_point; }
    // The last step may end a little beyond the end.
    void update(float dt);

private:
    Info m_info;
    float m_elapsed = 0;
    Vec m_point;
};
