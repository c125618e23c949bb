#pragma once

#include <memory>

#include "platform/Node.h"

// The flight path of an arrow or a stone: from one point to another in a fixed time, under constant gravity.
class Parabolic {
public:
    struct Info {
        float bx = 0, by = 0;           // start
        float ex = 0, ey = 0;           // end
        float time = 1;                 // of the flight, in seconds
        float av = 10;                  // gravity, in units per second squared
        std::weak_ptr<Node> arrowNode;  // is moved and rotated along the path
        float nodeAngle = 0;  // direction in which its picture points, in degrees counter-clockwise from the x axis
    };
    explicit Parabolic(Info info) : m_info(std::move(info)), m_point{m_info.bx, m_info.by} {}

    bool isFinish() const { return m_elapsed >= m_info.time; }
    Vec getCurPoint() const { return m_point; }
    // The last step can end slightly beyond the end point.
    void update(float dt);

private:
    Info m_info;
    float m_elapsed = 0;
    Vec m_point;
};
