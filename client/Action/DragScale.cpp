/*
 * Turns the movement of two fingers into a scale and position for a node. The first two touches
 * fix a centre and a spread; each move multiplies the scale by the change in spread and hands it
 * to refreshNode, which limits it and places the node. Once a finger is lifted, moves do nothing
 * until two are known again.
 */
#include "Action/DragScale.h"

#include <algorithm>
#include <cmath>

DragScale::DragScale(Node& node, const Limits& limits) : m_node(node), m_min(limits.min) {
    const Size size = node.getContentSize();
    m_largest = std::min(limits.max.width / size.width, limits.max.height / size.height);
    // The larger ratio wins, so that both sides are covered: a node of 2000 x 1000 over 1000 x 800
    // needs 0.8, not 0.5.
    m_smallest = std::max(limits.min.width / size.width, limits.min.height / size.height);
    m_scale = limits.scale > 0 ? limits.scale : m_largest;
    node.setScale(m_scale);
}

// The root of the fingers' distances: it grows by 2 when they part by 4.
float DragScale::spread() const {
    float sum = 0;
    for (const auto& [id, point] : m_touches) sum += Vec::getDistance(m_center, point);
    return std::sqrt(sum);
}

void DragScale::onTouchesBegan(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) {
        if (m_touches.size() < 2) m_touches[touch.id] = touch.location;
    }
    if (m_touches.size() < 2) return;
    m_center = (m_touches.begin()->second + m_touches.rbegin()->second) * 0.5f;
    m_spread = spread();
}

void DragScale::onTouchesMoved(const std::vector<Touch>& touches) {
    if (m_touches.size() < 2 || !m_enabled || m_spread <= 0) return;
    for (const Touch& touch : touches) {
        if (const auto known = m_touches.find(touch.id); known != m_touches.end()) known->second = touch.location;
    }
    const float now = spread();
    // The centre stays where the touch began. If the distances add up to 100 and then 121, the
    // spread goes from 10 to 11 and the scale grows by a tenth.
    refreshNode(m_center, m_scale * now / m_spread);
    m_spread = now;
}

void DragScale::onTouchesEnded(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) m_touches.erase(touch.id);
}

void DragScale::refreshNode(Vec center, float scale) {
    // std::clamp needs a lower bound that is not above the upper one; where the two limits
    // conflict, the largest scale wins.
    scale = std::clamp(scale, std::min(m_smallest, m_largest), m_largest);
    const float before = m_node.getScale();
    if (scale == before) return;
    const Vec local = m_node.convertToNodeSpace(center);
    const Size size = m_node.getContentSize();
    // Going from scale 1 to 1.5 shifts a point at local x 100 by 50, so the node moves by -50 to
    // make up for it.
    const Vec moved = m_node.getPosition() + local * (before - scale);
    m_node.setScale(scale);
    m_node.setPosition(std::clamp(moved.x, std::min(0.f, m_min.width - size.width * scale), 0.f),
                       std::clamp(moved.y, std::min(0.f, m_min.height - size.height * scale), 0.f));
    m_scale = scale;
    if (m_onScale) m_onScale(scale);
}
