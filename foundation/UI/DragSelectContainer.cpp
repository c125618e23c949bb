/*
 * Moves a row of items by changing one number, m_shift, from which arrange() derives the position
 * and scale of every item. A drag changes the shift directly, and at its end settle() chooses an
 * item and passes it to setItemToCenter(). That method animates the shift and informs the items
 * about the new selection. A tap on an item goes there directly, unless the item handles it.
 */
#include "UI/DragSelectContainer.h"

#include <algorithm>
#include <cmath>

DragSelectContainer::DragSelectContainer(const Info& info) : m_info(info), m_strip(std::make_shared<Node>()) {
    setContentSize({info.width, info.height});
    setClipping(true);
    addChild(m_strip);
    setTouch({
        .onEnded =
            [this](const Touch& touch) {
                constexpr float kTap = 10;
                // A movement of less than 10 units counts as a tap.
                const bool isTap = Vec::getDistance(touch.start, touch.location) < kTap;
                for (size_t i = 0; isTap && i < m_items.size(); ++i) {
                    if (!m_items[i].node->worldBox().isContainsPoint(touch.location)) continue;
                    return m_items[i].item->onClick() ? settle() : setItemToCenter(static_cast<int>(i) + 1);
                }
                settle(touch.location.x - touch.start.x);
            },
        .onMoved =
            [this](const Touch& touch) {
                // A running animation would overwrite the shift with its own values and pull the
                // row away from the finger.
                m_strip->stopAllActions();
                m_shift += wayBetween(touch.previous, touch.location).x;
                arrange();
            },
        .onCancelled = [this](const Touch&) { settle(); },
        .isScale = false,
    });
}

bool DragSelectContainer::wantsDrag(const Touch& touch) const {
    return std::abs(touch.location.x - touch.start.x) > std::abs(touch.location.y - touch.start.y);
}

float DragSelectContainer::step() const {
    return m_info.space + (m_items.empty() ? 0 : m_items.front().node->getContentSize().width);
}

float DragSelectContainer::awayOf(size_t item) const {
    const float away = static_cast<float>(item) * step() + m_shift;
    // In a round row, the remainder picks the nearest of the repeated places. With 5 items and a
    // step of 100, the fifth item is at 400 - 500 = -100, directly left of the first. This also
    // holds when the shift has grown over several turns.
    return m_info.isRound ? std::remainder(away, static_cast<float>(m_items.size()) * step()) : away;
}

void DragSelectContainer::arrange() {
    const Vec middle{m_info.width / 2, m_info.height / 2};
    for (size_t i = 0; i < m_items.size(); ++i) {
        // The share is 0 in the middle and 1 from one step away, so only items within a step of
        // the middle are larger than minScale.
        const float away = awayOf(i), share = std::min(1.f, std::abs(away) / step());
        Node& node = *m_items[i].node;
        node.setAnchorPoint({0.5f, 0.5f});
        node.setPosition(middle.x + away, middle.y);
        node.setScale(m_info.maxScale + (m_info.minScale - m_info.maxScale) * share);
        m_items[i].item->onScale(node.getScale());
    }
}

// Selects the item that is nearest to the middle. `way` is the distance of the drag. With `followsDrag`, a drag to the
// right prefers the items on the left of the middle, and the other way round.
void DragSelectContainer::settle(float way) {
    const auto rank = [&](size_t item) {
        const float away = awayOf(item);
        // Pairs compare the flag first, so an item on the wrong side loses to any item on the
        // right side. After a drag of 30 to the right, an item at -70 wins against the previous
        // one at 30.
        return std::pair(m_info.followsDrag && away * way > 0, std::abs(away));
    };
    size_t nearest = 0;
    for (size_t i = 1; i < m_items.size(); ++i) {
        if (rank(i) < rank(nearest)) nearest = i;
    }
    setItemToCenter(static_cast<int>(nearest) + 1);
}

void DragSelectContainer::setItemToCenter(int index) {
    if (m_items.empty()) return;
    const int count = static_cast<int>(m_items.size());
    // With 5 items, a round row turns 0 into 5 and 6 into 1. Otherwise the index stops at the
    // ends.
    index = m_info.isRound ? (index + count - 1) % count + 1 : std::clamp(index, 1, count);
    // Moving by the item's distance from the middle brings it there, in a round row by the shorter
    // way.
    const float from = m_shift, to = from - awayOf(static_cast<size_t>(index - 1));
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
    // The items are told when the movement starts, not when it ends. Returning to the same item
    // tells them nothing.
    if (index == m_selected) return;
    const int before = std::exchange(m_selected, index);
    if (before > 0) m_items[static_cast<size_t>(before - 1)].item->setSelect(false);
    m_items[static_cast<size_t>(index - 1)].item->setSelect(true);
}
