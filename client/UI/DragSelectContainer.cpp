/*
 * Lays items out in a row around the centre, scales them by their distance from it, and selects
 * one. A drag changes m_shift and calls arrange(); its end goes through settle() to
 * setItemToCenter(), which moves the nearest item to the middle and hands the selection over. Item
 * numbers start at 1, indices of m_items at 0.
 */
#include "UI/DragSelectContainer.h"

#include <algorithm>
#include <cmath>

DragSelectContainer::DragSelectContainer(const Info& info) : m_info(info), m_strip(std::make_shared<Node>()) {
    setContentSize({info.width, info.height});
    setClipping(true);
    addChild(m_strip);
    const auto end = [this](const Touch&) { settle(); };
    setTouch({.onEnded = end,
              .onMoved =
                  [this](const Touch& touch) {
                      m_shift += touch.location.x - touch.previous.x;
                      arrange();
                  },
              .onCancelled = end,
              .isScale = false});
}

bool DragSelectContainer::wantsDrag(const Touch& touch) const {
    return std::abs(touch.location.x - touch.start.x) > std::abs(touch.location.y - touch.start.y);
}

void DragSelectContainer::arrange() {
    const Vec middle{m_info.width / 2, m_info.height / 2};
    for (size_t i = 0; i < m_items.size(); ++i) {
        const float away = static_cast<float>(i) * m_info.space + m_shift;
        // With a space of 50, an item 25 away gets the share 0.5, halfway between both scales;
        // from 50 on it has minScale.
        const float share = m_info.space > 0 ? std::min(1.f, std::abs(away) / m_info.space) : 0;
        Node& node = *m_items[i].node;
        node.setAnchorPoint({0.5f, 0.5f});
        node.setPosition(middle.x + away, middle.y);
        node.setScale(m_info.maxScale + (m_info.minScale - m_info.maxScale) * share);
    }
}

void DragSelectContainer::settle() {
    // With a space of 50 and a shift of -120, lround(2.4) + 1 gives item 3.
    setItemToCenter(m_info.space > 0 ? static_cast<int>(std::lround(-m_shift / m_info.space)) + 1 : m_selected);
}

void DragSelectContainer::setItemToCenter(int index) {
    if (m_items.empty()) return;
    index = std::clamp(index, 1, static_cast<int>(m_items.size()));
    const float from = m_shift, to = -static_cast<float>(index - 1) * m_info.space;
    // A tween that is still running would go on writing m_shift against the new target.
    m_strip->stopAllActions();
    if (isRunning() && from != to) {
        const float time = std::abs(to - from) / std::max(1.f, m_info.initSpeed);
        m_strip->runAction(tween(time, [this, from, to](float t) {
                               m_shift = from + (to - from) * t;
                               arrange();
                           }).eased(Ease::QuadOut));
    } else {
        m_shift = to;
        arrange();
    }
    if (index == m_selected) return;
    const int before = std::exchange(m_selected, index);
    if (before > 0) m_items[static_cast<size_t>(before - 1)].item->setSelect(false);
    m_items[static_cast<size_t>(index - 1)].item->setSelect(true);
}
