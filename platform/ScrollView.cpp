/*
 * Moves child nodes behind a clipped view, as a freely scrolling list and as pages that snap into
 * place. In the list, dragging, wheel, arrows and scroll bar all end in moveBy(), which clamps
 * through setInnerPosition() and reports events. y grows upwards: m_inner lies at y = 0 when the
 * bottom of the content is visible, and at the negative limit() when its top is. A change of the
 * items or of their number needs arrange(), which counts their places from the top. update() lets
 * the list glide on after a drag and reports the end of the movement.
 */
#include "platform/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/Theme.h"

namespace {
// Thickness of the fading hints at the two ends, measured in the scrolling direction.
constexpr float kFade = 36;

// Moves the centre of a node to this point, whatever its anchor point is.
void placeMiddle(Node& node, Vec middle) {
    const Size size = node.getContentSize();
    const Vec anchor = node.getAnchorPoint();
    // The offset uses the scaled size. With an anchor of 0, a width of 100 and a scale of 2, a
    // middle at 200 gives the position 100, and the node covers 100 to 300.
    node.setPosition(middle.x + (anchor.x - 0.5f) * size.width * node.getScaleX(),
                     middle.y + (anchor.y - 0.5f) * size.height * node.getScaleY());
}
}  // namespace

ScrollView::ScrollView(Size size, Direction direction)
    : m_direction(direction),
      m_inner(std::make_shared<Node>()),
      m_fadeAbove(std::make_shared<ThemeBox>(Look::ScrollHint)),
      m_fade(std::make_shared<ThemeBox>(Look::ScrollHint)),
      m_track(std::make_shared<ThemeBox>(Look::ScrollTrack)),
      m_bar(std::make_shared<ThemeBox>(Look::ScrollBar)) {
    setClipping(true);
    addChild(m_inner);
    // The hints are children of the view and not of m_inner, so they stay in place while the list
    // moves.
    for (const auto& hint : {m_fadeAbove, m_fade, m_track, m_bar}) addChild(hint, 1);
    // Both ends use the same look, mirrored here for the upper or left one.
    m_fadeAbove->setScaleY(-1);
    for (const auto& [fade, way] : {std::pair{m_fadeAbove, -1.f}, std::pair{m_fade, 1.f}}) {
        auto& arrow = fade->add(std::make_shared<Node>());
        arrow.setContentSize({60, 30});
        arrow.setPlacement({});
        arrow.setTouch({.onEnded = [this, way](const Touch&) { turnPage(way); },
                        .onBegan = [this](const Touch&) { return m_enabled; },
                        .isScale = false,
                        .minArea = {}});
    }
    // Only the mouse can take hold of the track. As it is drawn just 3 units wide, it asks for a
    // wider touch area.
    m_track->setTouch({.onBegan = [](const Touch& touch) { return touch.id == Touch::kMouse; },
                       .isScale = false,
                       .minArea = {16, 0}});
    setContentSize(size);
    setTouch({
        .onEnded = [this](const Touch&) { m_touched = false; },
        .onBegan =
            [this](const Touch& touch) {
                // A new touch catches a list that is still gliding or animated, and forgets the
                // speed of the last drag.
                m_inner->stopAllActions();
                m_speed = m_moved = {};
                m_pulledFrom.reset();
                // The track is visible only while there is something to scroll, so getPercent()
                // doesn't divide by zero here.
                if (touch.id == Touch::kMouse && m_track->isVisible() && m_track->isTouched(touch.location))
                    m_pulledFrom = getPercent();
                m_touched = m_enabled;
                return m_enabled;
            },
        .onMoved =
            [this](const Touch& touch) {
                if (m_pulledFrom) {
                    // Measured from the start of the touch and not from the last event, so the bar
                    // stays with the mouse even after it was pulled past an end. The arguments are
                    // swapped to make downwards positive. With a track of 400 and a bar of 200,
                    // pulling down by 50 adds 25 percent.
                    const float way = wayBetween(touch.location, touch.start).y;
                    const float room = m_track->getContentSize().height - m_bar->getContentSize().height;
                    return scrollToPercent(*m_pulledFrom + 100 * way / room);
                }
                const Vec delta = wayBetween(touch.previous, touch.location);
                // Several moves can arrive within one frame. update() takes their sum to work out
                // the speed.
                m_moved = m_moved + delta;
                moveBy(delta);
            },
        .onCancelled = [this](const Touch&) { m_touched = false; },
        .isScale = false,
        .minArea = {},
    });
    scheduleUpdate();
}

void ScrollView::setContentSize(Size size) {
    const Size before = getContentSize();
    // Length of the content hidden above the view. It has to be read before the sizes change.
    const float above = getInnerSize().height + getInnerPosition().y - before.height;
    Node::setContentSize(size);
    // Without items, the size is rebuilt from m_length, because m_inner may have been stretched to
    // fill the old view. With a length of 300, a view that shrinks from 500 to 400 needs an inner
    // height of 400; keeping 500 would let the user scroll through empty space.
    if (!m_items.empty())
        arrange();
    else if (m_direction == Direction::Both)
        setInnerSize(getInnerSize());
    else
        setInnerSize(m_direction == Direction::Horizontal ? Size{m_length, 0} : Size{0, m_length});
    // The top of the visible part stays the same.
    setInnerPosition({getInnerPosition().x, above + size.height - getInnerSize().height});
    if (size != before) notify(Event::Scrolling);  // other items may have become visible
}

// The lowest position of m_inner on each axis; the highest is 0. An axis on which the content fits
// gives 0 and can't be scrolled.
Vec ScrollView::limit() const {
    const Size inner = m_inner->getContentSize(), view = getContentSize();
    return {std::min(0.f, view.width - inner.width), std::min(0.f, view.height - inner.height)};
}

void ScrollView::setInnerSize(Size size) {
    const Size before = m_inner->getContentSize(), view = getContentSize();
    // Remembers the length that was asked for, before it is stretched to the view below.
    m_length = m_direction == Direction::Horizontal ? size.width : size.height;
    size = {std::max(size.width, view.width), std::max(size.height, view.height)};
    m_inner->setContentSize(size);
    // Keeps the top edge where it is, so that content added at the end doesn't move what is being
    // read. An inner height of 0 means that there was no content yet, and the list then starts at
    // its top.
    const float top = m_inner->getPositionY() + before.height;
    setInnerPosition({m_inner->getPositionX(), before.height == 0 ? view.height - size.height : top - size.height});
}

// Clamps the position and updates the hints, but sends no events. That is left to moveBy().
void ScrollView::setInnerPosition(Vec position) {
    const Vec lowest = limit();
    m_inner->setPosition(std::clamp(position.x, lowest.x, 0.f), std::clamp(position.y, lowest.y, 0.f));
    refreshHint();
}

void ScrollView::moveBy(Vec delta) {
    if (m_direction == Direction::Vertical) delta.x = 0;
    if (m_direction == Direction::Horizontal) delta.y = 0;
    const Vec before = m_inner->getPosition();
    setInnerPosition(before + delta);
    const Vec after = m_inner->getPosition(), lowest = limit();
    // At an end, further pulling changes nothing and so sends no events again.
    if (after == before) return;
    // Makes update() report Event::Ended once the list has come to rest.
    m_isMoving = true;
    notify(Event::Scrolling);
    const bool isHorizontal = m_direction == Direction::Horizontal;
    // For a horizontal list, the right end counts as the bottom and the left end as the top.
    if (isHorizontal ? after.x <= lowest.x : after.y >= 0)
        notify(Event::BottomReached);
    else if (isHorizontal ? after.x >= 0 : after.y <= lowest.y)
        notify(Event::TopReached);
}

void ScrollView::notify(Event event) {
    if (m_onScroll) m_onScroll(event);
}

bool ScrollView::wantsDrag(const Touch& touch) const {
    if (!m_enabled || m_direction == Direction::Both) return m_enabled;
    const Vec way = touch.location - touch.start;
    // A drag at exactly 45 degrees goes to a vertical list, not to a horizontal one.
    return (std::abs(way.x) > std::abs(way.y)) == (m_direction == Direction::Horizontal);
}

bool ScrollView::onWheel(float steps, bool isSideways) {
    constexpr float kStep = 60;
    const Vec lowest = limit();
    // False means that the wheel had no use here, because the view is disabled or the content fits
    // on this axis. At the end of a longer list the result is still true, though nothing moves.
    if (!m_enabled || (isSideways ? lowest.x : lowest.y) == 0) return false;
    m_speed = {};
    m_inner->stopAllActions();
    moveBy(isSideways ? Vec{steps * kStep, 0} : Vec{0, -steps * kStep});
    return true;
}

// 0 is the top or left end, 100 the bottom or right one. It divides by limit(), so check first
// that there is something to scroll, as turnPage() does.
float ScrollView::getPercent() const {
    const Vec lowest = limit(), place = m_inner->getPosition();
    return 100 * (m_direction == Direction::Horizontal ? place.x / lowest.x : 1 - place.y / lowest.y);
}

// Scrolls by only 80 percent of a page, so that the last visible rows stay visible.
void ScrollView::turnPage(float pages) {
    constexpr float kMax = 0.8f, kTime = 0.25f;
    const bool isLying = m_direction == Direction::Horizontal;
    const float lowest = isLying ? limit().x : limit().y;
    if (lowest == 0) return;  // the whole list is visible
    // Negative, since `lowest` is, hence the minus in the next step. With a view of 400 and a
    // content of 1200, `lowest` is -800 and the share -0.5, so one page adds 40 percent, which is
    // 320 units.
    const float share = (isLying ? getContentSize().width : getContentSize().height) / lowest;
    scrollToPercent(getPercent() - 100 * kMax * pages * share, kTime);
}

void ScrollView::update(float dt) {
    // The speed of the finger is divided by dt below.
    if (dt <= 0) return;
    if (m_touched) {
        // Smooths the speed of the finger. The speed decreases while the finger rests.
        const Vec now = std::exchange(m_moved, {}) * (1 / dt);
        m_speed = m_speed * 0.6f + now * 0.4f;
        return;
    }
    if (m_speed != Vec{}) {
        const Vec before = m_inner->getPosition();
        moveBy(m_speed * dt);
        // Using dt as the exponent makes the glide independent of the frame rate: 5 percent of the
        // speed is left after one second, about 22 percent after half a second. Below 20 units per
        // second, or at an end, it stops.
        m_speed = m_speed * std::pow(0.05f, dt);
        if (m_speed.length() < 20 || m_inner->getPosition() == before) m_speed = {};
    } else if (!m_inner->hasRunningActions() && std::exchange(m_isMoving, false)) {
        notify(Event::Ended);
    }
}

void ScrollView::scrollToPercent(float percent, float time) {
    m_speed = {};
    m_inner->stopAllActions();
    const Vec lowest = limit();
    const float share = std::clamp(percent, 0.f, 100.f) / 100;
    const Vec from = m_inner->getPosition();
    const Vec to{m_direction == Direction::Vertical ? from.x : lowest.x * share,
                 m_direction == Direction::Horizontal ? from.y : lowest.y * (1 - share)};
    // The difference is taken from the current position in every step, so the animation also
    // passes through moveBy(), with its clamping and events.
    if (time <= 0) return moveBy(to - from);
    m_inner->runAction(tween(time, [this, from, to](float t) {
                           moveBy(from + (to - from) * t - m_inner->getPosition());
                       }).eased(Ease::QuadOut));
}

void ScrollView::pushNode(std::shared_ptr<Node> item) {
    const Rect box = item->getBoundingBox();
    pushNode(std::move(item), {box.width, box.height});
}

// `room` is the space reserved for the item, which may differ from its own size. Neighbouring
// items with the same number of columns share lines, see arrange().
void ScrollView::pushNode(std::shared_ptr<Node> item, Size room, int columns) {
    item->setName("scrollNode" + std::to_string(m_items.size()));
    m_items.push_back(item);
    // m_rooms runs parallel to m_items, so the two must be changed together.
    m_rooms.push_back({room, std::max(1, columns)});
    m_inner->addChild(std::move(item));
    arrange();
}

void ScrollView::clear(bool cleanup) {
    for (const auto& item : std::exchange(m_items, {})) item->removeFromParent(cleanup);
    m_rooms.clear();
    // An inner height of 0 tells setInnerSize() to start at the top again instead of keeping the
    // old place.
    m_inner->setContentSize({});
    setInnerSize({});
}

void ScrollView::removeNode(const Node& item, bool cleanup) {
    const auto found = std::ranges::find(m_items, &item, &std::shared_ptr<Node>::get);
    if (found == m_items.end()) return;
    const auto place = found - m_items.begin();
    // Keeps the node alive until the end of the method, since `item` may refer to a node that only
    // this list owns.
    const std::shared_ptr<Node> removed = *found;
    m_items.erase(found);
    m_rooms.erase(m_rooms.begin() + place);
    removed->removeFromParent(cleanup);
    const auto nameOf = [](size_t i) { return "scrollNode" + std::to_string(i); };
    for (size_t i = static_cast<size_t>(place); i < m_items.size(); ++i) {
        // Closes the gap in the numbers, as pushNode() takes the next number from the count of
        // items. Names that were changed from outside are kept.
        if (m_items[i]->getName() == nameOf(i + 1)) m_items[i]->setName(nameOf(i));
    }
    arrange();
}

void ScrollView::runItemAppearAction() {
    constexpr float kStep = 0.05f, kTime = 0.15f;
    // The items start 0.05 seconds apart and take 0.15 each. With four items the whole lasts 0.35
    // seconds, and the last one fades in from 0.15 to 0.3.
    const float all = kTime + kStep * static_cast<float>(m_items.size());
    // The copy of the list keeps the items alive and their order fixed, even if some are removed
    // during the animation.
    const auto show = [items = m_items, all](float t) {
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->setOpacity(255 * std::clamp((t * all - kStep * static_cast<float>(i)) / kTime, 0.f, 1.f));
    };
    stopAllActions();
    show(0);
    runAction(tween(all, show));
}

void ScrollView::arrange() {
    // `along` is the distance from the top or left end, in the scrolling direction.
    const bool isHorizontal = m_direction == Direction::Horizontal;
    std::vector<Vec> middles;
    float along = m_padding, thickness = 0;
    int place = 0;
    for (size_t i = 0; i < m_items.size(); ++i) {
        const auto& [size, columns] = m_rooms[i];
        // A line ends when it is full or when the next item wants another number of columns.
        if (place == columns || (i > 0 && columns != m_rooms[i - 1].columns)) {
            along += thickness + (isHorizontal ? m_gap.width : m_gap.height);
            thickness = 0;
            place = 0;
        }
        const float across =
            (isHorizontal ? size.height : size.width) + (columns > 1 ? isHorizontal ? m_gap.height : m_gap.width : 0);
        const float length = isHorizontal ? size.width : size.height;
        // Centres the columns in the view. With a width of 400 and three columns of 100 with a gap
        // of 10, the middles are at 90, 200 and 310.
        const float side = (isHorizontal ? getContentSize().height : getContentSize().width) / 2 +
                           across * (static_cast<float>(place) - static_cast<float>(columns - 1) / 2);
        middles.push_back({side, along + length / 2});
        // The longest item sets the thickness of the line; shorter ones lie at its beginning.
        thickness = std::max(thickness, length);
        ++place;
    }
    along += thickness + m_padding;
    setInnerSize(isHorizontal ? Size{along, 0} : Size{0, along});
    // Read after setInnerSize(), which stretches a short list to the view, so that its items hang
    // from the top and not from the bottom.
    const float top = getInnerSize().height;
    for (size_t i = 0; i < m_items.size(); ++i) {
        const Vec m = middles[i];
        placeMiddle(*m_items[i], isHorizontal ? Vec{m.y, top - m.x} : Vec{m.x, top - m.y});
    }
}

void ScrollView::setHintEnabled(bool enabled) {
    m_hint = enabled;
    refreshHint();
}

void ScrollView::refreshHint() {
    constexpr float kShort = 90;  // up to this height, a view has no space for the arrows and the scroll bar
    const Size view = getContentSize();
    const Vec lowest = limit(), place = m_inner->getPosition();
    const bool isLying = m_direction == Direction::Horizontal;
    // From here on, `lowest` is below 0 in the scrolling direction, which the division for the
    // bar's position relies on.
    const bool scrolls =
        m_hint && m_direction != Direction::Both && (isLying ? lowest.x : lowest.y) < 0 && view.height > kShort;
    // Length of the hidden parts: `after` is below or to the right, `before` is above or to the left.
    const float after = isLying ? place.x - lowest.x : -place.y, before = isLying ? -place.x : place.y - lowest.y;
    m_fade->setVisible(scrolls && after > 4);
    m_fadeAbove->setVisible(scrolls && before > 4);
    m_track->setVisible(scrolls && !isLying);
    m_bar->setVisible(scrolls && !isLying);
    if (!scrolls) return;
    for (const auto& fade : {m_fade, m_fadeAbove}) {
        // In a horizontal list the hint is turned by 90 degrees, so its width has to be the height
        // of the view.
        fade->setContentSize({isLying ? view.height : view.width, kFade});
        fade->setRotation(isLying ? -90 : 0);
    }
    if (isLying) {
        m_fade->setPosition(view.width - kFade / 2, view.height / 2);
        m_fadeAbove->setPosition(kFade / 2, view.height / 2);
        return;
    }
    m_fade->setPosition(view.width / 2, kFade / 2);
    m_fadeAbove->setPosition(view.width / 2, view.height - kFade / 2);
    // The bar takes the same share of the track as the view does of the content, but at least 24.
    // A view of 416 and a content of 832 give a track of 400 and a bar of 200, whose middle moves
    // from 308 at the top to 108 at the bottom.
    const float room = view.height - 16, length = std::max(24.f, room * view.height / getInnerSize().height);
    m_track->setContentSize({3, room});
    m_track->setPosition(view.width - 4, view.height / 2);
    m_bar->setContentSize({3, length});
    m_bar->setPosition(view.width - 4, 8 + length / 2 + (room - length) * (place.y / lowest.y));
}

// ---------------------------------------------------------------- pages

PageView::PageView(Size size) : m_strip(std::make_shared<Node>()) {
    setClipping(true);
    addChild(m_strip);
    Node::setContentSize(size);
    // Turns the page after a drag of more than a sixth of the width, otherwise slides back.
    // Dragging to the left leads to the next page. A cancelled touch ends the same way, so the
    // strip doesn't stop between two pages.
    const auto turn = [this](const Touch& touch) {
        const float way = wayBetween(touch.start, touch.location).x, enough = getContentSize().width / 6;
        const int step = way < -enough ? 1 : way > enough ? -1 : 0;
        scrollToPage(m_current + step);
    };
    setTouch({.onEnded = turn,
              .onBegan = [this](const Touch&) { return m_enabled; },
              .onMoved =
                  [this](const Touch& touch) {
                      m_strip->stopAllActions();
                      const float way = wayBetween(touch.previous, touch.location).x;
                      // Not clamped: the strip can be pulled past the first or last page, and
                      // scrollToPage() brings it back on release.
                      m_strip->setPositionX(m_strip->getPositionX() + way);
                  },
              .onCancelled = turn,
              .isScale = false});
}

void PageView::setContentSize(Size size) {
    Node::setContentSize(size);
    for (size_t i = 0; i < m_pages.size(); ++i)
        placeMiddle(*m_pages[i], {size.width * (static_cast<float>(i) + 0.5f), size.height / 2});
}

void PageView::addPage(std::shared_ptr<Node> page) {
    m_pages.push_back(page);
    m_strip->addChild(std::move(page));
    // Puts the new page in its place; the size stays the same.
    setContentSize(getContentSize());
}

void PageView::clear(bool cleanup) {
    for (const auto& page : std::exchange(m_pages, {})) page->removeFromParent(cleanup);
    m_strip->stopAllActions();
    m_strip->setPosition({});
    // Set directly, so m_onTurn isn't called.
    m_current = 0;
}

void PageView::scrollToPage(int index, float time) {
    // The inner maximum keeps the range valid without pages; the index is then 0.
    index = std::clamp(index, 0, std::max(0, getPageCount() - 1));
    const Vec target{-static_cast<float>(index) * getContentSize().width, 0};
    m_strip->stopAllActions();
    if (time > 0)
        m_strip->runAction(moveTo(time, target).eased(Ease::QuadOut));
    else
        m_strip->setPosition(target);
    // Called when the turn begins, not when the animation ends, and only if the page differs from
    // the last one.
    if (std::exchange(m_current, index) != index && m_onTurn) m_onTurn(index);
}

bool PageView::wantsDrag(const Touch& touch) const {
    // The exact opposite of what a vertical ScrollView wants, so the two don't both claim the same
    // drag.
    return m_enabled && std::abs(touch.location.x - touch.start.x) > std::abs(touch.location.y - touch.start.y);
}
