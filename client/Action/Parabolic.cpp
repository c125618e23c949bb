/*
 * Moves a node along a parabola to an end point and turns it to follow its path.
 */
#include "Action/Parabolic.h"

void Parabolic::update(float dt) {
    const auto& [bx, by, ex, ey, time, av, arrowNode, nodeAngle] = m_info;
    const Vec previous = m_point;
    if (m_elapsed <= time) {
        m_elapsed += dt;
        const float t = m_elapsed, pull = -av;
        // vy makes up for the pull: with equal heights, time 2 and pull -10, it is 10.
        const float vx = (ex - bx) / time, vy = (ey - by - pull * time * time / 2) / time;
        m_point = {bx + vx * t, by + vy * t + pull * t * t / 2};
    }
    const auto node = arrowNode.lock();
    if (!node) return;
    node->setPosition(m_point);
    // Nodes turn clockwise.
    if (m_point != previous) node->setRotation(nodeAngle - (m_point - previous).getDegree());
}
