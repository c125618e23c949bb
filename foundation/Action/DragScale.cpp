/*
 * Turns the movement of two fingers into a scale and position of the node. The start of a touch
 * fixes the centre and the first spread; each move then multiplies the scale by the new spread
 * divided by the last one. Whatever changes the scale passes it through limit(), and later
 * position changes go through coverScreen().
 */
#include "Action/DragScale.h"

#include <algorithm>
#include <cmath>

#include "platform/Application.h"

// Takes the position as the lower left corner of the box. With a screen 1000 wide and a box 1500
// wide, x stays between -500 and 0. A box narrower than the screen gets x = 0.
Vec coverScreen(const Node& node, Vec position) {
    const Rect screen = Application::instance().visibleRect(), box = node.getBoundingBox();
    return {std::clamp(position.x, std::min(0.f, screen.width - box.width), 0.f),
            std::clamp(position.y, std::min(0.f, screen.height - box.height), 0.f)};
}

DragScale::DragScale(Node& node, float scale) : m_node(node) { node.setScale(limit(scale)); }

// The larger ratio covers the screen in both directions: 1000 x 600 over a node of 2000 x 1000
// gives 0.6. If a small node needs more than 1, the upper bound rises too, since std::clamp needs
// ordered bounds.
float DragScale::limit(float scale) const {
    const Rect screen = Application::instance().visibleRect();
    const Size size = m_node.getContentSize();
    const float smallest = std::max(screen.width / size.width, screen.height / size.height);
    return std::clamp(scale, smallest, std::max(smallest, 1.f));
}

// The square root of the sum of the fingers' distances from the centre. So the map doubles its size when the distance
// between the fingers grows to four times as much.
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
    for (const Touch& touch : touches) {
        if (const auto known = m_touches.find(touch.id); known != m_touches.end()) known->second = touch.location;
    }
    if (m_touches.size() < 2 || !m_enabled || m_spread <= 0) return;
    const float now = spread();
    refreshNode(m_center, m_node.getScale() * now / m_spread);
    // Follows the fingers even when the scale has hit its limit, so that turning back takes effect
    // at once.
    m_spread = now;
}

void DragScale::onTouchesEnded(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) m_touches.erase(touch.id);
}

void DragScale::fitScreen(Size before) {
    // Must be read before the scale changes, as it depends on the old one.
    const Vec middle = m_node.convertToNodeSpace({before.width / 2, before.height / 2});
    const float now = m_node.getScale();
    // An unchanged scale means that nobody has zoomed since the last fit, so the earlier wish
    // still counts. A map raised from 0.6 to 0.8 returns to 0.6 when the screen shrinks again.
    m_wanted = now == m_fitted ? m_wanted : now;
    m_fitted = limit(m_wanted);
    m_node.setScale(m_fitted);
    const Vec way = Application::instance().visibleCenter() - m_node.convertToWorldSpace(middle);
    m_node.setPosition(coverScreen(m_node, m_node.getPosition() + way));
    if (m_fitted != now && m_onScale) m_onScale(m_fitted);
}

void DragScale::refreshNode(Vec center, float scale) {
    const float before = m_node.getScale();
    scale = limit(scale);
    if (scale == before) return;
    // Keeps the point under the centre in place: for x = 400 in the node and a scale from 0.5 to
    // 0.75, the node moves by -100.
    const Vec moved = m_node.getPosition() + m_node.convertToNodeSpace(center) * (before - scale);
    m_node.setScale(scale);
    m_node.setPosition(coverScreen(m_node, moved));
    if (m_onScale) m_onScale(scale);
}
