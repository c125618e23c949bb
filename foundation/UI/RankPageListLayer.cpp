/*
 * Shows a long list with few views by binding the same ones to other entries as the player
 * scrolls. After the first fill has started, the slot at place p stands for index m_startIndex +
 * p, or has index 0 while it shows nothing. startFill() chooses the first line and update()
 * creates the views over several frames. Later, scroll events and data changes go through
 * showRange(), which rotates the slots and lets show() bind and place them. Slots count places in
 * the list, while exchanged() gives the entry shown at a place. setDataList() has to come first,
 * as scroll events are ignored until then.
 */
#include "UI/RankPageListLayer.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include "platform/Application.h"
#include "platform/Touch.h"

namespace {
// Searches the node and its children for a touch handler that isn't a mere hint. An invisible node
// ends the search in its branch, so a visible child of it doesn't count.
bool hasButtonAt(const Node& node, Vec world) {
    if (!node.isVisible()) return false;
    const TouchHandler* touch = node.getTouch();
    return (touch && !touch->isHint && node.isTouched(world)) ||
           std::ranges::any_of(node.getChildren(), [world](const auto& child) { return hasButtonAt(*child, world); });
}
}  // namespace

RankPageListLayer& RankPageListLayer::addTo(ScrollView& scrollView, Info info) {
    return scrollView.getInner().add(create<RankPageListLayer>(scrollView, std::move(info)));
}

RankPageListLayer& RankPageListLayer::in(Node& scrollView, const std::type_info& row,
                                         const std::function<std::shared_ptr<Node>()>& make) {
    auto& view = dynamic_cast<ScrollView&>(scrollView);
    for (const auto& child : view.getInner().getChildren()) {
        auto* list = dynamic_cast<RankPageListLayer*>(child.get());
        if (!list) continue;
        // m_row is null for a list that was created with addTo() directly, so such a list is
        // replaced too.
        if (list->m_row && *list->m_row == row) return *list;
        list->removeFromParent();
        // The loop has to end here, because the removal can change the children that it walks
        // through.
        break;
    }
    auto first = make();
    const auto [x, y, width, height] = first->getBoundingBox();
    // Without a gap, a row of size 0 would give a pitch of 0, by which the geometry functions
    // divide.
    if (width <= 0 || height <= 0) throw std::logic_error(std::string(row.name()) + " is a row without a size");
    const Size gap = view.getGap();
    auto& list = addTo(view, {.itemWidth = width,
                              .itemHeight = height,
                              .spaceX = gap.width,
                              .spaceY = gap.height,
                              .column = view.getColumns()});
    list.m_row = &row;
    // show() uses this row for the first slot that needs a view, so the measured row isn't wasted.
    list.m_firstRow = std::move(first);
    return list;
}

RankPageListLayer::RankPageListLayer(ScrollView& scrollView, Info info)
    : m_scrollView(scrollView), m_info(std::move(info)) {
    // lineCount(), getPosByIndex() and indexAt() divide by the number of columns or compare with
    // it, so 0 must not get through.
    m_info.column = std::max(1, m_info.column);
}

void RankPageListLayer::init() {
    // The scroll view can outlive this list, for example when in() replaces it, so the handler
    // checks `alive` before it touches `this`. Before the first setDataList(), dataCounter may
    // still be empty, hence the test of m_isInited.
    m_scrollView.setScrollHandler([this, alive = weak_from_this()](ScrollView::Event event) {
        if (!alive.expired() && m_isInited) onScrollEvent(event);
    });
}

// ---------------------------------------------------------------- geometry

float RankPageListLayer::viewLength() const {
    const Size view = m_scrollView.getContentSize();
    return isVertical() ? view.height : view.width;
}

// Returns how much of the list has scrolled out at the top or at the left.
float RankPageListLayer::scrolledLength() const {
    const Vec inner = m_scrollView.getInnerPosition();
    // With a view of 400 and an inner height of 1000, y is -600 at the top, which gives 0, and 0
    // at the bottom, which gives 600. Positions before the beginning would be negative and count
    // as 0.
    const float length = isVertical() ? m_scrollView.getInnerSize().height + inner.y - viewLength() : -inner.x;
    return std::max(0.f, length);
}

// Returns how many lines can be visible at once, including those that are only partly visible at both ends.
int RankPageListLayer::shownLines() const { return static_cast<int>(std::ceil(viewLength() / linePitch())) + 1; }

// Uses m_itemCount, so callers set that first. 10 entries in 3 columns make 4 lines; with a pitchY
// of 130 the height is 520.
void RankPageListLayer::refreshContentSize() {
    const float lines = static_cast<float>(lineCount()), across = static_cast<float>(m_info.column);
    const Size size{pitchX() * (isVertical() ? across : lines), pitchY() * (isVertical() ? lines : across)};
    setContentSize(size);
    m_scrollView.setInnerSize(isVertical() ? Size{0, size.height} : Size{size.width, 0});
    setPlacement(isVertical() ? Placement{.top = 0} : Placement{.left = 0});  // centred in the other direction
}

Vec RankPageListLayer::getPosByIndex(int index) const {
    const int place = (index - 1) % m_info.column, line = (index - 1) / m_info.column;
    const float x = static_cast<float>(isVertical() ? place : line),
                y = static_cast<float>(isVertical() ? line : place);
    return {(x + 0.5f) * pitchX(), getContentSize().height - (y + 0.5f) * pitchY()};
}

int RankPageListLayer::indexAt(Vec world) const {
    const Vec place = convertToNodeSpace(world);
    // Rounds down instead of towards 0, so that a point just outside the left or upper edge gives
    // -1 and not the first item. The gap around an item counts as part of it.
    const int x = static_cast<int>(std::floor(place.x / pitchX())),
              y = static_cast<int>(std::floor((getContentSize().height - place.y) / pitchY())),
              across = isVertical() ? x : y, line = isVertical() ? y : x, index = line * m_info.column + across + 1;
    return across >= 0 && across < m_info.column ? std::max(index, 0) : 0;
}

// ---------------------------------------------------------------- the first fill

void RankPageListLayer::setDataList() {
    // finishHandler isn't called here, because update() does so when the first fill has ended.
    if (!m_isInited) return startFill();
    updateByDataList();
    if (m_info.finishHandler) m_info.finishHandler();
}

void RankPageListLayer::startFill() {
    m_isInited = true;
    m_itemCount = m_info.dataCounter();
    refreshContentSize();
    scrollToHint();
    const int line =
        std::min(static_cast<int>(scrolledLength() / linePitch()), std::max(0, lineCount() - shownLines()));
    m_startIndex = line * m_info.column + 1;
    m_toFill = std::min(shownLines() * m_info.column, m_itemCount - m_startIndex + 1);
    m_slots.resize(static_cast<size_t>(m_toFill));
    scheduleUpdate();
}

void RankPageListLayer::scrollToHint() {
    const int hint = m_info.hint == 0 && m_info.hintGetter ? m_info.hintGetter() : m_info.hint;
    if (hint > 0) moveTo(hint, m_linesBeforeHint);
}

// One line above the entry stays visible, because the list fades out at its beginning.
void RankPageListLayer::scrollTo(int index) {
    moveTo(exchanged(index), 1);
    showRange(false);
}

void RankPageListLayer::openAt(int index, int linesBefore) {
    // Works between setDataList() and the first update(): no view exists yet, so the fill can
    // begin again at another line. m_toFill is also 0 if setDataList() hasn't been called.
    if (m_filled > 0 || m_toFill == 0) return;
    m_info.hint = index;
    m_linesBeforeHint = linesBefore;
    startFill();
}

void RankPageListLayer::onEnd(std::function<void()> handler) {
    m_info.scrollHandler = [handler = std::move(handler)](ScrollView::Event event, int) {
        // Takes the place of any earlier scrollHandler. Returning false lets onScrollEvent() go on
        // to update the views.
        if (event == ScrollView::Event::BottomReached) handler();
        return false;
    };
}

void RankPageListLayer::moveTo(int index, int linesBefore) {
    const int line = (index - 1) / m_info.column;
    const bool isSeenFromTop = line < static_cast<int>(viewLength() / linePitch());
    const float scrolled = isSeenFromTop ? 0 : static_cast<float>(line - linesBefore) * linePitch();
    m_scrollView.setInnerPosition(isVertical() ? Vec{0, scrolled + viewLength() - m_scrollView.getInnerSize().height}
                                               : Vec{-scrolled, 0});
}

// Creates one view after another. finishHandler is called after a further pause, which is about as long as the creation
// took.
void RankPageListLayer::update(float dt) {
    m_fillTime += dt;
    // The view at place n is due after n * inteval seconds. A long frame catches up: at 0.02
    // seconds each, a first frame of 0.05 creates three views.
    while (m_filled < m_toFill && m_fillTime >= static_cast<float>(m_filled) * m_info.inteval) {
        const int place = m_filled++;
        // The data can have become shorter since startFill(), so the count is read again.
        if (m_startIndex + place <= m_info.dataCounter()) show(place, m_startIndex + place, true);
    }
    if (m_filled < m_toFill || m_fillTime < static_cast<float>(2 * m_toFill - 1) * m_info.inteval) return;
    scheduleUpdate(false);
    if (m_info.finishHandler) m_info.finishHandler();
    if (m_toFill > 0) EventDispatcher::instance().dispatcher(list_finish);
}

// ---------------------------------------------------------------- updates after the first fill

void RankPageListLayer::updateByDataList() {
    m_itemCount = m_info.dataCounter();
    refreshContentSize();
    updateItemView();
    if (m_exchanged.first == m_exchanged.second) return;
    const auto restoreOrder = [this] {
        const auto mouse = Application::instance().input().getMouse();
        // The exchange stays while the mouse is over the list or its position is unknown, since
        // restoring the order would move the rows under it.
        if (!mouse || m_scrollView.worldBox().isContainsPoint(*mouse)) return;
        removeTimer("order");
        m_exchanged = {};
        updateItemView();
    };
    setTimer(0.5f, restoreOrder, "order", Timer::kForever);
}

void RankPageListLayer::updateItemView() { showRange(true); }

void RankPageListLayer::holdRow(std::vector<int64_t> ids) {
    // With unchanged ids no row has moved, so an existing exchange stays valid.
    if (ids == m_ids) return;
    const auto aim = Application::instance().input().getAim();
    const bool isHere = aim && isShown() && m_scrollView.worldBox().isContainsPoint(*aim);
    // `old` is the entry that the held place shows under the previous exchange, so it must be read
    // before m_exchanged is reset.
    const int held = isHere ? indexAt(*aim) : 0, old = exchanged(held);
    const std::vector<int64_t> before = std::exchange(m_ids, std::move(ids));
    m_exchanged = {};
    const auto slot = std::ranges::find(m_slots, held, &Slot::index);
    // Hidden slots have index 0, so a `held` of 0 could match one of them and is ruled out first.
    if (held == 0 || slot == m_slots.end() || old > std::ssize(before) || !hasButtonAt(*slot->view, *aim)) return;

    // If the list becomes shorter, it can scroll by itself, and then another place is under the mouse.
    m_itemCount = static_cast<int>(m_ids.size());
    refreshContentSize();
    const int place = indexAt(*aim);
    const int64_t id = before[static_cast<size_t>(old - 1)];
    if (id == 0) return;  // for example a guard in the arena
    const auto entry = std::ranges::find(m_ids, id);
    if (entry == m_ids.end() || place < 1 || place > m_itemCount) return leaveGap(place);
    // If the ids 7, 8, 9 become 9, 7, 8 while the mouse is on place 2, id 8 is now entry 3. The
    // pair {2, 3} makes the list show 9, 8, 7, and id 8 stays under the mouse.
    m_exchanged = {place, static_cast<int>(entry - m_ids.begin()) + 1};
}

int RankPageListLayer::exchanged(int index) const {
    const auto [one, other] = m_exchanged;
    return index == one ? other : index == other ? one : index;
}

// The player can still aim at the entry that was there before, so a click does nothing for a moment.
void RankPageListLayer::leaveGap(int index) {
    constexpr float kTime = 0.7f;
    m_gap = index;
    const auto end = [this] {
        // The slot is looked up again, because scrolling can have given the place another view in
        // the meantime.
        const auto slot = std::ranges::find(m_slots, std::exchange(m_gap, 0), &Slot::index);
        if (slot != m_slots.end() && slot->index > 0) slot->view->setVisible(true);
    };
    setTimer(kTime, end, "gap");
}

void RankPageListLayer::onScrollEvent(ScrollView::Event event) {
    const bool stays =
        m_info.scrollHandler && m_info.scrollHandler(event, m_startIndex + 2 * shownLines() * m_info.column);
    if (!stays) showRange(false);
}

void RankPageListLayer::showRange(bool bindsAll) {
    m_filled = m_toFill;  // ends the first fill
    const float from = scrolledLength();
    // With a pitch of 150, a view of 400, 2 columns and 320 scrolled, `first` is 5 and `last` is
    // 10, unless the data ends earlier.
    const int first = static_cast<int>(from / linePitch()) * m_info.column + 1;
    const int last = std::min(static_cast<int>(std::ceil((from + viewLength()) / linePitch())) * m_info.column,
                              m_info.dataCounter());

    // Views that remain visible keep their entries. Views that have left the visible area at one end are used again at
    // the other end.
    const int count = static_cast<int>(m_slots.size());
    // If 6 slots go from start 1 to 3, they rotate by 2: the views of 3 to 6 come first, and those
    // of 1 and 2 are bound to 7 and 8. A jump of 6 or more keeps the order, and the changed
    // indexes cause the binding.
    const int moved = std::clamp(first - std::exchange(m_startIndex, first), -count, count);
    std::ranges::rotate(m_slots, m_slots.begin() + (moved < 0 ? count + moved : moved));
    m_slots.resize(static_cast<size_t>(std::max(count, last - first + 1)));

    for (int place = 0; place < static_cast<int>(m_slots.size()); ++place) {
        Slot& slot = m_slots[static_cast<size_t>(place)];
        const int index = first + place;
        if (index <= last) {
            show(place, index, bindsAll || slot.index != index);
        } else if (std::exchange(slot.index, 0) > 0) {
            // An index above 0 implies a view, because show() sets the index only after it has
            // one.
            slot.view->setVisible(false);
        }
    }
}

void RankPageListLayer::show(int place, int index, bool binds) {
    Slot& slot = m_slots[static_cast<size_t>(place)];
    if (!slot.view) {
        slot.view = std::exchange(m_firstRow, nullptr);
        // For the measured first row, the creator just binds it and returns null, so the row stays
        // in the slot. Otherwise it returns a new view.
        if (auto made = m_info.viewCreator(exchanged(index), slot.view.get())) slot.view = std::move(made);
        if (!slot.view) return;
        slot.view->setAnchorPoint({0.5f, 0.5f});
        addChild(slot.view);
    } else if (binds) {
        m_info.viewCreator(exchanged(index), slot.view.get());
    }
    slot.index = index;
    // Rotation moves views between slots, so the name has to follow the place each time.
    slot.view->setName("updateItem" + std::to_string(place + 1));
    slot.view->setPosition(getPosByIndex(index));
    slot.view->setVisible(index != m_gap);
}

void RankPageListLayer::clearNode(bool remove, bool cleanup) {
    m_filled = m_toFill;
    for (Slot& slot : m_slots) {
        // Index 0 makes the next show() bind the view again, even for the same entry.
        slot.index = 0;
        if (slot.view && remove) slot.view->removeFromParent(cleanup);
        if (slot.view && !remove) slot.view->setVisible(false);
    }
    if (remove) m_slots.clear();
    m_itemCount = 0;
    refreshContentSize();
}

void RankPageListLayer::swapNode(Node& view1, Node& view2) {
    const auto first = std::ranges::find(m_slots, &view1, [](const Slot& slot) { return slot.view.get(); });
    const auto second = std::ranges::find(m_slots, &view2, [](const Slot& slot) { return slot.view.get(); });
    if (first == m_slots.end() || second == m_slots.end() || !first->index || !second->index) return;
    std::swap(first->view, second->view);
    // Moves and renames both views without binding them, so each keeps the content that it shows.
    for (const auto& slot : {first, second}) show(static_cast<int>(slot - m_slots.begin()), slot->index, false);
}

int RankPageListLayer::getIndex(const Node& view) const {
    const auto slot = std::ranges::find(m_slots, &view, [](const Slot& s) { return s.view.get(); });
    return slot == m_slots.end() ? 0 : exchanged(slot->index);
}

Node* RankPageListLayer::findView(int index) const {
    const auto slot = std::ranges::find(m_slots, exchanged(index), &Slot::index);
    // Without the test of `index`, 0 would find a hidden slot.
    return index < 1 || slot == m_slots.end() ? nullptr : slot->view.get();
}
