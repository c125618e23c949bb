/*
 * Moves the map with a finger and lets it glide on afterwards. While the finger moves, the last
 * two points and their times are kept; lifting it turns them into a speed, which update() uses up
 * once no touch is active. Both dragging and gliding go through moveTo(), which keeps the screen
 * covered and reports the place.
 */
#include "Action/SlideAction.h"

#include <cmath>
#include <utility>

#include "Action/DragScale.h"
#include "platform/Clock.h"

void SlideAction::setEnable(bool enable) {
    m_enabled = enable;
    if (!enable) m_speed = {};
}

void SlideAction::onTouchBegan(const Touch& touch) {
    if (!m_enabled) return;
    m_current = m_previous = touch.location;
    m_currentTime = m_previousTime = Clock::steady();
    m_origin = m_node.getPosition();
    m_touched = true;
}

void SlideAction::onTouchMoved(const Touch& touch) {
    if (!m_enabled || !m_touched) return;
    moveTo(m_node.getPosition() + touch.location - m_current);
    m_previous = std::exchange(m_current, touch.location);
    m_previousTime = std::exchange(m_currentTime, Clock::steady());
}

void SlideAction::onTouchEnded() {
    // Cleared even while disabled, because update() waits as long as this is set.
    const bool wasTouched = std::exchange(m_touched, false);
    const Vec way = m_node.getPosition() - m_origin;
    // A tap without a movement doesn't stop a map that is still sliding.
    if (!m_enabled || !wasTouched || (std::abs(way.x) < 1 && std::abs(way.y) < 1)) return;
    m_speed = {};
    // Counts from the last but one point, so a finger that rests before lifting gives a slower
    // slide.
    const float dt = static_cast<float>(Clock::steady() - m_previousTime);
    if (dt <= 0.000001f) return;
    // The root tames fast drags and copysign() keeps the direction: -9 units in 0.01 seconds give
    // -30.
    const auto speed = [dt](float moved) { return std::copysign(std::sqrt(std::abs(moved) / dt), moved); };
    m_speed = {speed(m_current.x - m_previous.x), speed(m_current.y - m_previous.y)};
}

void SlideAction::update(float dt) {
    if (m_touched || m_speed == Vec{}) return;
    // A difference between the two shows that the edge was reached on that axis; a speed of 100
    // becomes -5 there.
    const Vec wanted = m_node.getPosition() + m_speed * dt, place = moveTo(wanted);
    // The map bounces back when its edge reaches the edge of the screen.
    if (place.x != wanted.x) m_speed.x /= -20;
    if (place.y != wanted.y) m_speed.y /= -20;
    m_speed = m_speed * 0.99f;
    if (std::abs(m_speed.x) <= 1 || std::abs(m_speed.y) <= 1) m_speed = {};
}

Vec SlideAction::moveTo(Vec position) {
    position = coverScreen(m_node, position);
    m_node.setPosition(position);
    if (m_onSlide) m_onSlide(position);
    return position;
}
