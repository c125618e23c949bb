/*
 * Passes a node's touches on to a slide and a zoom. The number of fingers down, updated as touches
 * begin and end, decides at each new touch which of the two is enabled.
 */
#include "Action/SlideScaleContaner.h"

#include <algorithm>

SlideScaleContaner::SlideScaleContaner(Node& node, const DragScale::Limits& limits)
    : m_slide(node), m_scale(node, limits) {
    node.setTouches({.onBegan = [this](const auto& touches) { onTouchesBegan(touches); },
                     .onMoved = [this](const auto& touches) { onTouchesMoved(touches); },
                     .onEnded = [this](const auto& touches) { onTouchesEnded(touches); }});
}

void SlideScaleContaner::onTouchesBegan(const std::vector<Touch>& touches) {
    m_fingers += static_cast<int>(touches.size());
    if (!m_enabled) return;
    // Must come before the touch is passed on, because a disabled slide ignores it.
    m_slide.setEnable(m_fingers < 2);
    m_scale.setEnable(m_fingers > 1);
    m_slide.onTouchBegan(touches.front());
    m_scale.onTouchesBegan(touches);
}

void SlideScaleContaner::onTouchesMoved(const std::vector<Touch>& touches) {
    if (!m_enabled) return;
    // Goes by the fingers in this event: if only one of two moves, the slide receives it but is
    // disabled.
    if (touches.size() > 1)
        m_scale.onTouchesMoved(touches);
    else
        m_slide.onTouchMoved(touches.front());
}

void SlideScaleContaner::onTouchesEnded(const std::vector<Touch>& touches) {
    m_fingers = std::max(0, m_fingers - static_cast<int>(touches.size()));
    // Also while disabled: a finger that is gone must not be remembered.
    m_slide.onTouchEnded();
    m_scale.onTouchesEnded(touches);
}
