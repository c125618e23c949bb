/*
 * Shares the map's touches between sliding and zooming: one finger slides, more zoom. The choice
 * is made when a touch begins, so a finger left over from a zoom doesn't slide the map.
 */
#include "Action/SlideScaleContaner.h"

#include <algorithm>

SlideScaleContaner::SlideScaleContaner(Node& map, float scale)
    : m_map(map.weak_from_this()), m_slide(map), m_scale(map, scale) {
    map.setTouches({.onBegan = [this](const auto& touches) { onTouchesBegan(touches); },
                    .onMoved = [this](const auto& touches) { onTouchesMoved(touches); },
                    .onEnded = [this](const auto& touches) { onTouchesEnded(touches); }});
}

SlideScaleContaner::~SlideScaleContaner() {
    // The handlers capture this object, so they must go with it, unless the map went first.
    if (const auto map = m_map.lock()) map->setTouches({});
}

void SlideScaleContaner::onTouchesBegan(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) {
        // An id that is reported again must not count as a second finger and start a zoom.
        std::erase(m_fingers, touch.id);
        m_fingers.push_back(touch.id);
    }
    if (!m_enabled) return;
    const bool zooms = m_fingers.size() > 1;
    m_slide.setEnable(!zooms);
    m_scale.setEnable(zooms);
    m_slide.onTouchBegan(touches.front());
    // Gets the first finger even while zooming is off, because it needs both points once the
    // second one lands.
    m_scale.onTouchesBegan(touches);
}

void SlideScaleContaner::onTouchesMoved(const std::vector<Touch>& touches) {
    if (!m_enabled) return;
    m_slide.onTouchMoved(touches.front());
    m_scale.onTouchesMoved(touches);
}

// Also runs while the map doesn't react to touches. Otherwise a finger that has left the screen would stay in
// m_fingers.
void SlideScaleContaner::onTouchesEnded(const std::vector<Touch>& touches) {
    for (const Touch& touch : touches) std::erase(m_fingers, touch.id);
    m_slide.onTouchEnded();
    m_scale.onTouchesEnded(touches);
}

void SlideScaleContaner::fitScreen(Size before) {
    const auto map = m_map.lock();
    if (!map) return;
    // A running action could otherwise move the map away from its new place.
    map->stopAllActions();
    m_scale.fitScreen(before);
}

void SlideScaleContaner::update(float dt) {
    // The slide holds a plain reference to the map, so it must not run after the map is gone.
    if (m_enabled && !m_map.expired()) m_slide.update(dt);
}
