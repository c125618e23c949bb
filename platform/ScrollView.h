#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/Node.h"

class ThemeBox;

// Shows a part of a larger inner area, which a finger or the wheel moves and which glides on. Taps on its items
// work; a drag in its direction scrolls. A horizontal strip inside a vertical list lets the list scroll. A mouse also
// pulls the bar, and the arrows at both ends turn the page.
class ScrollView : public Node {
public:
    enum class Direction {
        Vertical,
        Horizontal,
        Both
    };
    enum class Event {
        Scrolling = 0,
        BottomReached = 1,  // or the right end
        TopReached = 2,     // or the left end
        Ended = 3           // nothing moves any more
    };

    explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

    Direction getDirection() const { return m_direction; }
    void setContentSize(Size size) override;

    // Lays items out one after another: in rows of `columns` for a vertical view, in columns for a horizontal one.
    // `room` is what the item takes; it is centred in it. Items are named scrollNode0, scrollNode1 ...
    void pushNode(std::shared_ptr<Node> item, Size room, int columns = 1);
    void pushNode(std::shared_ptr<Node> item);  // as large as it is
    void setGap(float gap) { m_gap = {gap, gap}; }
    Size getGap() const { return m_gap; }
    void setRowGap(float gap) { m_gap.height = gap; }
    void setPadding(float padding) { m_padding = padding; }  // before the first item and after the last
    // Items a row of a vertical list, items a column of a horizontal one: for showRows().
    void setColumns(int columns) { m_columns = columns; }
    int getColumns() const { return m_columns; }
    void clear(bool cleanup = true);
    void removeNode(const Node& item, bool cleanup = true);  // those behind it move up
    const std::vector<std::shared_ptr<Node>>& getItems() const { return m_items; }
    // The items come up one after another.
    void runItemAppearAction();

    // The inner area; its position is that of its lower left corner, (0, 0) when the lower edges meet.
    Node& getInner() { return *m_inner; }
    Size getInnerSize() const { return m_inner->getContentSize(); }
    void setInnerSize(Size size);  // at least the view's own; what was at the top stays there
    // How much the items need in the scrolling direction, be it less than the view has.
    float getLength() const { return m_length; }
    bool isEmpty() const { return m_length <= 2 * m_padding; }
    Vec getInnerPosition() const { return m_inner->getPosition(); }
    void setInnerPosition(Vec position);  // kept within the limits

    // 0: top or left end, 100: bottom or right end. With a time it glides there.
    void scrollToPercent(float percent, float time = 0);
    void scrollToTop(float time = 0) { scrollToPercent(0, time); }
    void scrollToBottom(float time = 0) { scrollToPercent(100, time); }
    void turnPage(float pages);

    void setScrollHandler(std::function<void(Event)> handler) { m_handler = std::move(handler); }
    void setTouchEnabled(bool enabled) { m_enabled = enabled; }
    // The fades at both ends while there is more, and the bar; small strips do without.
    void setHintEnabled(bool enabled);

    bool isDragTarget() const override { return m_enabled; }
    bool wantsDrag(const Touch& touch) const override;
    bool onWheel(float steps, bool isSideways = false) override;
    void update(float dt) override;

private:
    Vec limit() const;  // the lowest position; the highest is (0, 0)
    void moveBy(Vec delta);
    float getPercent() const;  // how far it is scrolled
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
    std::function<void(Event)> m_handler;
    Vec m_speed, m_moved;
    std::optional<float> m_pulledFrom;  // in per cent, while a mouse holds the bar
    Size m_gap;
    int m_columns = 1;
    float m_padding = 0, m_length = 0;
    bool m_enabled = true, m_hint = true, m_touched = false;
    bool m_isMoving = false;  // until Event::Ended
};

// Pages side by side, turned by a swipe or in code.
class PageView : public Node {
public:
    explicit PageView(Size size = {});
    void setContentSize(Size size) override;
    void addPage(std::shared_ptr<Node> page);
    void clear(bool cleanup = true);
    int getPageCount() const { return static_cast<int>(m_pages.size()); }
    int getCurrentPage() const { return m_current; }  // from 0
    void scrollToPage(int index, float time = 0.3f);
    void setTurnHandler(std::function<void(int)> handler) { m_handler = std::move(handler); }
    void setTouchEnabled(bool enabled) { m_enabled = enabled; }  // off, only code turns the pages

    bool isDragTarget() const override { return m_enabled; }
    bool wantsDrag(const Touch& touch) const override;

private:
    std::shared_ptr<Node> m_strip;
    std::vector<std::shared_ptr<Node>> m_pages;
    int m_current = 0;
    bool m_enabled = true;
    std::function<void(int)> m_handler;
};
