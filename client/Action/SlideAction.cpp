/*
 * Drags a node with a finger and lets it glide on after release. Moves keep the last two points
 * and their times, onTouchEnded turns them into a speed, and update applies that speed until it
 * fades. Dragging and gliding both go through refreshNode, which keeps the node within its bounds.
 */
#include "Action/SlideAction.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/Application.h"
#include "platform/Clock.h"

void SlideAction::onTouchBegan(const Touch& touch) {
    if (!m_enabled) return;
    m_current = m_previous = touch.location;
    m_currentTime = m_previousTime = Clock::steady();
    m_origin = m_node.getPosition();
    m_touched = m_hasBegun = true;
}

void SlideAction::onTouchMoved(const Touch& touch) {
    if (!m_enabled || !m_touched) return;
    refreshNode(m_node.getPosition() + touch.location - m_current, false);
    m_previous = std::exchange(m_current, touch.location);
    m_previousTime = std::exchange(m_currentTime, Clock::steady());
}

void SlideAction::onTouchEnded() {
    m_touched = false;
    const Vec way = m_node.getPosition() - m_origin;
    // A tap leaves a glide that was running as it was.
    if (!m_enabled || !m_hasBegun || (std::abs(way.x) < 1 && std::abs(way.y) < 1)) return;
    // Counts from the point before the last, so a finger that rests before lifting gives a slower
    // glide.
    const float dt = static_cast<float>(Clock::steady() - m_previousTime);
    if (dt <= 0.000001f) return;
    // The root tames fast swipes and the sign is kept: -40 in 0.1 s gives -20.
    const auto speed = [dt](float moved) { return std::copysign(std::sqrt(std::abs(moved) / dt), moved); };
    m_speed = {speed(m_current.x - m_previous.x), speed(m_current.y - m_previous.y)};
}

void SlideAction::update(float dt) {
    if (m_touched || m_speed == Vec{}) return;
    refreshNode(m_node.getPosition() + m_speed * dt, true);
    // The loss is per call, not per second; 60 calls leave about 55% of the speed.
    m_speed = m_speed * 0.99f;
    if (std::abs(m_speed.x) <= 1 || std::abs(m_speed.y) <= 1) m_speed = {};
}

void SlideAction::refreshNode(Vec position, bool bounces) {
    const Rect visible = Application::instance().visibleRect(), box = m_node.getBoundingBox();
    const auto clamp = [bounces](float at, float room, float& speed) {
        // A box of 1500 in a view of 1000 may lie from -500 to 0; one smaller than the view is
        // held at 0.
        const float kept = std::clamp(at, std::min(0.f, room), 0.f);
        // Changes m_speed itself: hitting an edge at 200 sends the glide back at 10.
        if (bounces && kept != at) speed = -speed / 20;
        return kept;
    };
    position = {clamp(position.x, visible.width - box.width, m_speed.x),
                clamp(position.y, visible.height - box.height, m_speed.y)};
    m_node.setPosition(position);
    if (m_onSlide) m_onSlide(position);
}
