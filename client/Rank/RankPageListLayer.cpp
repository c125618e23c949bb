/*
 * Shows a long list in a scroll view with only about as many item views as fit, and binds them to
 * other entries as the list scrolls. The first setDataList() creates the views one after another
 * by timers, and later calls re-bind them at once through updateItemView(). Slots and entries both
 * count from 1. m_views and m_indexes run in parallel: the index in a place is the entry that the
 * view in the same place shows. The content size is set before the visible range is computed,
 * because the range rests on it.
 */
#include "Rank/RankPageListLayer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
std::string itemName(int number) { return "updateItem" + std::to_string(number); }
}  // namespace

RankPageListLayer& RankPageListLayer::addTo(ScrollView& scrollView, Info info) {
    return scrollView.getInner().add(create<RankPageListLayer>(scrollView, std::move(info)));
}

RankPageListLayer::RankPageListLayer(ScrollView& scrollView, Info info)
    : m_scrollView(scrollView), m_info(std::move(info)) {
    // The column count is a divisor in the methods below, so 0 or less becomes 1.
    m_info.column = std::max(1, m_info.column);
    scrollView.setDirection(m_info.direction);
    refreshContentSize(0);
}

// One line more than fits, because a scrolled view can cut a line at both edges. With a view 300
// high, a pitch of 70 and 2 columns, 4.3 lines become 5, plus 1, times 2, which is 12.
int RankPageListLayer::poolSize() const {
    const Size view = m_scrollView.getContentSize();
    const float lines = isVertical() ? view.height / pitchY() : view.width / pitchX();
    return (static_cast<int>(std::ceil(lines)) + 1) * m_info.column;
}

void RankPageListLayer::refreshContentSize(int itemCount) {
    if (std::exchange(m_itemCount, itemCount) == itemCount) return;
    const Size view = m_scrollView.getContentSize();
    // Rounds up to whole lines: 7 items in 3 columns take 3 lines.
    const float lines = static_cast<float>((itemCount + m_info.column - 1) / m_info.column);
    const float across = static_cast<float>(m_info.column);
    setContentSize(isVertical() ? Size{pitchX() * across, std::max(pitchY() * lines, view.height)}
                                : Size{std::max(pitchX() * lines, view.width), pitchY() * across});
    m_scrollView.setInnerSize(getContentSize());
    // Narrower than the view: in its middle.
    const Size inner = m_scrollView.getInnerSize(), size = getContentSize();
    setPosition(isVertical() ? Vec{(inner.width - size.width) / 2, 0} : Vec{0, (inner.height - size.height) / 2});
}

// Gives the middle of an item. y grows upwards, so lines are counted down from the content's
// height: with 2 columns, pitches of 100 and 50 and a height of 200, index 3 lies at 50, 125.
Vec RankPageListLayer::getPosByIndex(int index) const {
    const int place = (index - 1) % m_info.column, line = (index - 1) / m_info.column;
    const float x = static_cast<float>(isVertical() ? place : line),
                y = static_cast<float>(isVertical() ? line : place);
    return {x * pitchX() + pitchX() / 2, getContentSize().height - (y * pitchY() + pitchY() / 2)};
}

void RankPageListLayer::put(Node& view, int slot, int index) {
    m_indexes[static_cast<size_t>(slot - 1)] = index;
    view.setAnchorPoint({0.5f, 0.5f});
    view.setPosition(getPosByIndex(index));
}

// ---------------------------------------------------------------- the first fill

void RankPageListLayer::setDataList() {
    refreshContentSize(m_info.dataCounter());
    if (!m_isInited) return initItemView();
    updateItemView();
    if (m_info.finishHandler) m_info.finishHandler();
}

void RankPageListLayer::initItemView() {
    m_isInited = m_initing = true;
    const int total = m_info.dataCounter(), start = applyHint(total), count = std::min(total, poolSize());
    for (int slot = 1; slot <= count; ++slot) {
        setTimer(
            static_cast<float>(slot - 1) * m_info.inteval, [=, this] { createStep(slot, start, count); },
            "init_item" + std::to_string(slot));
    }
    // Scroll events re-bind the views only from here on, when the timed steps are through.
    setTimer(static_cast<float>(count) * m_info.inteval,
             [this] { m_scrollView.setScrollHandler([this](ScrollView::Event event) { onScrollEvent(event); }); });
    // Without items there is no last step to schedule finish(), which otherwise resets the flag.
    if (count == 0) m_initing = false;
}

// Scrolls so that the hinted row is seen; gives the number of items above the first view.
int RankPageListLayer::applyHint(int total) {
    const int hint = m_info.hint == 0 && m_info.hintGetter ? m_info.hintGetter() : m_info.hint;
    const float viewHeight = m_scrollView.getContentSize().height;
    const int fullyVisible = static_cast<int>(viewHeight / pitchY()) * m_info.column;
    if (!isVertical() || hint <= fullyVisible) return 0;
    const int last = std::max(0, total - poolSize());
    if (total - hint < fullyVisible) {
        // Too few entries follow the hinted one to fill the view, so the list shows its end, which
        // is at inner position 0.
        m_scrollView.setInnerPosition({0, 0});
        return last;
    }
    const int place = (hint - 1) % m_info.column, row = (hint - 1) / m_info.column;
    // Puts the hinted row at the top edge. With 1 column, a pitch of 50, a view of 300 and 100
    // items, hint 20 gives 950 + 300 - 5000 = -3750, and 19 items are skipped.
    m_scrollView.setInnerPosition({0, static_cast<float>(row) * pitchY() + viewHeight - getContentSize().height});
    return total - hint >= poolSize() ? hint - place - 1 : last;
}

void RankPageListLayer::createStep(int slot, int start, int count) {
    const size_t place = static_cast<size_t>(slot - 1);
    if (m_views.size() <= place) {
        m_views.resize(place + 1);
        m_indexes.resize(place + 1);
    }
    // A re-bind may have filled the slot meanwhile; what it shows is right. The data may have shrunk.
    const int index = start + slot;
    if (!m_views[place] && index <= m_info.dataCounter()) {
        // Null asks for a new view. updateItemView() passes an existing view to have it bound
        // again.
        if (auto view = m_info.viewCreator(index, nullptr)) {
            m_views[place] = view;
            put(*view, slot, index);
            view->setName(itemName(slot));
            addChild(view);
        }
    }
    // The last slot schedules the end even if it has created no view.
    if (slot == count)
        setTimer(
            static_cast<float>(count) * m_info.inteval, [this] { finish(); }, "finishHandler");
}

void RankPageListLayer::finish() {
    if (m_info.finishHandler) m_info.finishHandler();
    EventDispatcher::instance().dispatcher(list_finish);
    m_initing = false;
    if (!m_needReload) return;
    updateItemView();
    if (m_info.finishHandler) m_info.finishHandler();
}

// ---------------------------------------------------------------- afterwards

void RankPageListLayer::updateByDataList() {
    refreshContentSize(m_info.dataCounter());
    updateItemView();
}

RankPageListLayer::Range RankPageListLayer::visibleRange() const {
    const Vec inner = m_scrollView.getInnerPosition();
    const Size size = getContentSize(), view = m_scrollView.getContentSize();
    // Distances from the list's beginning, which is its top or its left.
    const float from = isVertical() ? size.height + inner.y - view.height : -inner.x;
    const float to = isVertical() ? size.height + inner.y : -inner.x + view.width;
    const float length = isVertical() ? size.height : size.width, pitch = isVertical() ? pitchY() : pitchX();
    // The range covers whole lines. With 2 columns, a pitch of 50 and a long list seen from 120 to
    // 420, it runs from 2 * 2 + 1 = 5 to 9 * 2 = 18. The clamps keep it inside the list when the
    // content is pulled past an end.
    return {static_cast<int>(std::max(1.f, from) / pitch) * m_info.column + 1,
            static_cast<int>(std::ceil(std::min(length, to) / pitch)) * m_info.column};
}

void RankPageListLayer::updateItemView() {
    m_needReload = false;
    const Range range = visibleRange();
    const int total = m_info.dataCounter(), last = std::min(range.last, total);
    m_startIndex = range.first;
    // An empty list has last = 0 and first = 1, which needs 0 views. Slots are added here but not
    // taken away.
    const size_t needed = static_cast<size_t>(std::max(0, last - range.first + 1));
    if (m_views.size() < needed) {
        m_views.resize(needed);
        m_indexes.resize(needed);
    }
    for (size_t place = 0; place < m_views.size(); ++place) {
        const int slot = static_cast<int>(place) + 1, index = range.first + slot - 1;
        std::shared_ptr<Node>& view = m_views[place];
        if (index > last) {
            if (view) view->setVisible(false);
            // 0 belongs to no entry, so getViewByIndex() doesn't find a hidden view under its old
            // index.
            m_indexes[place] = 0;
            continue;
        }
        if (view) {
            m_info.viewCreator(index, view.get());
        } else {
            view = m_info.viewCreator(index, nullptr);
            if (!view) continue;
            view->setName(itemName(index));
            addChild(view);
        }
        view->setVisible(true);
        put(*view, slot, index);
    }
}

void RankPageListLayer::onScrollEvent(ScrollView::Event event) {
    // A handler that returns true keeps the views as they are for this event.
    const bool stays = m_info.scrollHandler && m_info.scrollHandler(event, m_startIndex + 2 * poolSize());
    if (!stays) updateItemView();
}

// Without remove, the views are hidden and wait in their slots for new data. m_isInited isn't
// reset, so after a first fill the next setDataList() fills at once and not by timers.
void RankPageListLayer::clearNode(bool remove, bool cleanup) {
    for (const auto& view : m_views) {
        if (view && remove) view->removeFromParent(cleanup);
        if (view && !remove) view->setVisible(false);
    }
    if (remove) {
        m_views.clear();
        m_indexes.clear();
    }
    std::ranges::fill(m_indexes, 0);
    refreshContentSize(0);
}

// Swaps the positions and the slots but leaves m_indexes alone, so each view takes over the entry
// number of its new slot. If either view isn't in the list, nothing changes.
void RankPageListLayer::swapNode(Node& view1, Node& view2) {
    const auto slotOf = [this](const Node& view) {
        return std::ranges::find(m_views, &view, &std::shared_ptr<Node>::get);
    };
    const auto first = slotOf(view1), second = slotOf(view2);
    if (first == m_views.end() || second == m_views.end()) return;
    const Vec place = view1.getPosition();
    view1.setPosition(view2.getPosition());
    view2.setPosition(place);
    std::swap(*first, *second);
}

int RankPageListLayer::getIndex(const Node& view) const {
    const auto slot = std::ranges::find(m_views, &view, &std::shared_ptr<Node>::get);
    return slot == m_views.end() ? 0 : m_indexes[static_cast<size_t>(slot - m_views.begin())];
}

Node* RankPageListLayer::getViewByIndex(int index) const {
    const auto slot = std::ranges::find(m_indexes, index);
    return slot == m_indexes.end() ? nullptr : m_views[static_cast<size_t>(slot - m_indexes.begin())].get();
}
