/*
 * Computes each point from the elapsed share of the flight and turns the arrow along its last
 * step.
 */
#include "Action/Parabolic.h"

#include <utility>

void Parabolic::update(float dt) {
    if (m_elapsed > m_info.time) return;
    m_elapsed += dt;
    const Vec begin{m_info.bx, m_info.by}, end{m_info.ex, m_info.ey};
    // If the time is 0, the flight ends immediately.
    const float t = m_info.time > 0 ? m_elapsed / m_info.time : 1;
    // Height above the straight line, 0 at both ends. With av = 10 and time = 2 it peaks at 5,
    // when t = 0.5.
    const float rise = m_info.av / 2 * m_info.time * m_info.time * t * (1 - t);
    const Vec previous = std::exchange(m_point, begin + (end - begin) * t + Vec{0, rise});
    const auto node = m_info.arrowNode.lock();
    if (!node || m_point == previous) return;
    node->setPosition(m_point);
    node->setRotation(m_info.nodeAngle - (m_point - previous).getDegree());  // nodes rotate clockwise
}
