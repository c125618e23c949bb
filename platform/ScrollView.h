#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/Node.h"

class ThemeBox;

// Shows a part of a larger area. A drag or the mouse wheel scrolls it, and after a drag it glides on. Taps still reach
// the items. A horizontal list inside a vertical one leaves vertical drags to the outer list. A mouse can also drag the
// scroll bar, and a tap on an arrow at either end scrolls by most of a page.
class ScrollView : public Node {
public:
    enum class Direction {
        Vertical,
        Horizontal,
        Both
    };
    enum class Event {
        Scrolling = 0,
        BottomReached = 1,  // in a horizontal view: the right end
        TopReached = 2,     // in a horizontal view: the left end
        Ended = 3           // the view has stopped moving
    };

    explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

    Direction getDirection() const { return m_direction; }
    void setContentSize(Size size) override;

    // Adds an item after the last one. A vertical view has rows of `columns` items, a horizontal view has columns of so
    // many items. The item is centred in an area of the size `room`. The items are called scrollNode0, scrollNode1 and
    // so on.
    void pushNode(std::shared_ptr<Node> item, Size room, int columns = 1);
    void pushNode(std::shared_ptr<Node> item);  // the area is as large as the item
    void setGap(float gap) { m_gap = {gap, gap}; }
    Size getGap() const { return m_gap; }
    void setRowGap(float gap) { m_gap.height = gap; }
    void setPadding(float padding) { m_padding = padding; }  // before the first item and after the last
    // The number of items in each row of a vertical list or in each column of a horizontal one. showRows() uses this
    // number, but pushNode() has a parameter of its own.
    void setColumns(int columns) { m_columns = columns; }
    int getColumns() const { return m_columns; }
    void clear(bool cleanup = true);
    void removeNode(const Node& item, bool cleanup = true);  // the items after it close the gap
    const std::vector<std::shared_ptr<Node>>& getItems() const { return m_items; }
    // Lets the items appear one after another.
    void runItemAppearAction();

    // The area that moves. Its position is (0, 0) if its lower left corner is at that of the view.
    Node& getInner() { return *m_inner; }
    Size getInnerSize() const { return m_inner->getContentSize(); }
    void setInnerSize(Size size);  // becomes at least as large as the view; grows downwards and to the right
    // The length of the contents in the scrolling direction. It can be shorter than the view.
    float getLength() const { return m_length; }
    bool isEmpty() const { return m_length <= 2 * m_padding; }
    Vec getInnerPosition() const { return m_inner->getPosition(); }
    void setInnerPosition(Vec position);  // limited to the edges of the area

    // 0 is the top or left end, 100 the bottom or right end. `time` is the duration of the movement in seconds.
    void scrollToPercent(float percent, float time = 0);
    void scrollToTop(float time = 0) { scrollToPercent(0, time); }
    void scrollToBottom(float time = 0) { scrollToPercent(100, time); }
    void turnPage(float pages);

    void setScrollHandler(std::function<void(Event)> handler) { m_onScroll = std::move(handler); }
    void setTouchEnabled(bool enabled) { m_enabled = enabled; }
    // If disabled, the scroll bar and the arrows at both ends stay hidden.
    void setHintEnabled(bool enabled);

    bool isDragTarget() const override { return m_enabled; }
    bool wantsDrag(const Touch& touch) const override;
    bool onWheel(float steps, bool isSideways = false) override;
    void update(float dt) override;

private:
    Vec limit() const;  // the lowest possible position; the highest one is (0, 0)
    void moveBy(Vec delta);
    float getPercent() const;  // the scrolled share, see scrollToPercent()
    void arrange();
    void notify(Event event);
    void refreshHint();

    struct Room {
        Size size;
        int columns;
    };
    Direction m_direction;
    std::shared_ptr<Node> m_inner;
    std::shared_ptr<ThemeBox> m_fadeAbove, m_fade, m_track, m_bar;
    std::vector<std::shared_ptr<Node>> m_items;
    std::vector<Room> m_rooms;
    std::function<void(Event)> m_onScroll;
    Vec m_speed, m_moved;
    // The scrolled percentage when the mouse grabbed the scroll bar. Empty if the last touch of the view began
    // somewhere else.
    std::optional<float> m_pulledFrom;
    Size m_gap;
    int m_columns = 1;
    float m_padding = 0, m_length = 0;
    bool m_enabled = true, m_hint = true, m_touched = false;
    bool m_isMoving = false;  // true from a movement until Event::Ended
};

// Shows one of several pages. A swipe or code turns the pages.
class PageView : public Node {
public:
    explicit PageView(Size size = {});
    void setContentSize(Size size) override;
    void addPage(std::shared_ptr<Node> page);
    void clear(bool cleanup = true);
    int getPageCount() const { return static_cast<int>(m_pages.size()); }
    int getCurrentPage() const { return m_current; }  // from 0
    void scrollToPage(int index, float time = 0.3f);
    void setTurnHandler(std::function<void(int)> handler) { m_onTurn = std::move(handler); }
    void setTouchEnabled(bool enabled) { m_enabled = enabled; }  // if disabled, only code turns the pages

    bool isDragTarget() const override { return m_enabled; }
    bool wantsDrag(const Touch& touch) const override;

private:
    std::shared_ptr<Node> m_strip;
    std::vector<std::shared_ptr<Node>> m_pages;
    int m_current = 0;
    bool m_enabled = true;
    std::function<void(int)> m_onTurn;
};
