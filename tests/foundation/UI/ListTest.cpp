/*
 * Checks lists that keep views just for the entries around the visible part and reuse them while
 * scrolling. The tests build a list with open() or a helper such as showRows(), let simulated time
 * pass with wait(), scroll, and compare the range of entries that have views. shown() also
 * compares each view with `data`, so `data` must match what the list was given. A first fill
 * spreads over several frames, while a finished list follows new data at once, so the moment of a
 * check matters.
 */
#include <numeric>
#include <ranges>
#include <set>

#include "UI/ListLayer.h"
#include "UI/ShowRows.h"
#include "support/GameTest.h"

namespace {
using Direction = ScrollView::Direction;

// A row that stores what it shows. `bindings` counts the calls of setModel() for all rows together.
struct Row : Node {
    // Runs when the list gives this row an entry; `at` counts from 1. The row keeps the index so
    // that shown() can compare it with the one the list reports.
    void setModel(const std::string& text, int at) {
        shown = text;
        index = at;
        ++bindings;
    }
    std::string shown;
    int index = 0;
    // Shared by all rows, so open() resets it. A list made with showRows() doesn't start at 0.
    static inline int bindings = 0;
};

std::vector<std::string> entries(int count) {
    std::vector<std::string> all;
    for (int i = 1; i <= count; ++i) all.push_back("entry " + std::to_string(i));
    return all;
}
}  // namespace

class ListTest : public GameTest {
protected:
    // Makes a new scroll view and list the current ones of the fixture. The finishHandler in
    // `info` is replaced, so tests count with `finished`, which isn't reset here and adds up over
    // several calls of open().
    RankPageListLayer& open(Size size, RankPageListLayer::Info info, Direction direction = Direction::Vertical) {
        scrollView = &scene().add(create<ScrollView>(size, direction));
        Row::bindings = 0;
        info.finishHandler = [this] { ++finished; };
        return list = &RankPageListLayer::addTo(*scrollView, std::move(info)), *list;
    }
    // Returns the middle of an entry, measured from the upper left corner of the scroll view.
    Vec placeOf(int index) {
        const Node* view = list->getViewByIndex(index);
        // An entry without a view gets a place that no test expects.
        if (!view) return {-1, -1};
        const Vec place = scrollView->convertToNodeSpace(view->worldBox().getCenterXY());
        return {place.x, scrollView->getContentSize().height - place.y};
    }
    // Checks that each view shows its entry at the right place. Returns the indexes that are shown, for example "1-5".
    std::string shown() {
        std::string first, last;
        int next = 0;
        for (const Row* row : list->getAllViews<Row>()) {
            EXPECT_EQ(list->getIndex(*row), row->index);
            EXPECT_EQ(row->shown, data.at(static_cast<size_t>(row->index - 1)));
            EXPECT_EQ(row->getPosition(), list->getPosByIndex(row->index));
            // 0 means that no row has been seen yet, so the range may start at any index.
            EXPECT_TRUE(next == 0 || row->index == next) << "a gap before " << row->index;
            next = row->index + 1;
            if (first.empty()) first = std::to_string(row->index);
            last = std::to_string(row->index);
        }
        // Views kept for reuse remain children but are hidden. One that stayed visible would show
        // an outdated entry, and the two counts would differ.
        const auto visible = std::ranges::count_if(list->getChildren(), &Node::isVisible);
        EXPECT_EQ(static_cast<size_t>(visible), list->getAllViews().size());
        return first.empty() ? "" : first + "-" + last;
    }
    void show(int count) {
        data = entries(count);
        list->setDataList<Row>(data);
    }
    // Scrolls with the wheel until `fromTop` points of the list lie above the view. One step moves
    // 60 points and negative steps go down: from 0 to 650 takes (0 - 650) / 60, about -10.8 steps.
    void scrollTo(float fromTop) {
        const float now =
            scrollView->getInnerSize().height + scrollView->getInnerPosition().y - scrollView->getContentSize().height;
        scrollView->onWheel((now - fromTop) / 60);
    }

    ScrollView* scrollView = nullptr;
    RankPageListLayer* list = nullptr;
    std::vector<std::string> data;
    int finished = 0;
};

TEST_F(ListTest, EntriesArePlacedInRowsAndColumns) {
    const struct {
        const char* what;
        Size view;
        Direction direction;
        int column, count;
        std::string shown;
        Size inner;
        std::vector<std::pair<int, Vec>> places;
    } cases[] = {
        {"a grid", {480, 500}, Direction::Vertical, 4, 40, "1-20", {480, 1300}, {{1, {60, 65}}, {6, {180, 195}}}},
        {"a narrow list", {300, 500}, Direction::Vertical, 1, 9, "1-5", {300, 1170}, {{1, {150, 65}}, {3, {150, 325}}}},
        {"few entries", {300, 500}, Direction::Vertical, 1, 2, "1-2", {300, 500}, {{1, {150, 65}}, {2, {150, 195}}}},
        {"sideways",
         {500, 260},
         Direction::Horizontal,
         2,
         30,
         "1-12",
         {1800, 260},
         {{1, {60, 65}}, {2, {60, 195}}, {3, {180, 65}}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        open(c.view, {.column = c.column}, c.direction);
        show(c.count);
        wait(1);
        EXPECT_EQ(shown(), c.shown);
        EXPECT_EQ(scrollView->getInnerSize(), c.inner);
        for (const auto& [index, place] : c.places) EXPECT_EQ(placeOf(index), place) << "entry " << index;
    }
}

TEST_F(ListTest, FirstRowsAppearOneAfterAnother) {
    struct Hearer : Listener {
        int heard = 0;
    } tutorial;
    tutorial.listen(list_finish, [&tutorial] { ++tutorial.heard; });
    // 900 / 130 is just below 7, so seven rows are in sight and an eighth is added. The finish is
    // reported shortly after the last row, not together with it.
    open({300, 900}, {});
    show(100);
    wait(0.1f);
    const size_t some = list->getAllViews().size();
    EXPECT_GT(some, 2u);
    EXPECT_LT(some, 8u);
    wait(0.15f);
    EXPECT_EQ(shown(), "1-8");
    EXPECT_EQ(finished, 0);
    wait(0.1f);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(tutorial.heard, 1);
    // A finished list takes new data without any wait(). finishHandler runs again, but list_finish
    // is sent for the first fill only.
    show(3);
    EXPECT_EQ(shown(), "1-3");
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(tutorial.heard, 1);
}

TEST_F(ListTest, ScrollingReusesViews) {
    open({300, 500}, {});
    show(10000);
    wait(1);
    for (int page = 0; page < 6; ++page) {
        drag({150, 100}, {150, 400});
        // Called for the checks inside it; the range isn't needed here.
        shown();
        wait(0.1f);
    }
    wait(3);
    const std::string range = shown();
    // std::stoi() stops at the dash, so it reads the first index of the range.
    EXPECT_GT(std::stoi(range), 10);
    // Up to five rows of 130 can touch a view of 500, which leaves room for one spare.
    EXPECT_LE(list->getChildren().size(), 6u);
    // Each entry that scrolled past was set only once.
    EXPECT_LE(Row::bindings, std::stoi(range) + 10);

    scrollView->scrollToBottom();
    EXPECT_EQ(shown(), "9997-10000");
    EXPECT_EQ(placeOf(10000), (Vec{150, 435}));
    // Pulls further in the direction that led down the list; at its end, nothing may move.
    drag({150, 170}, {150, 300});
    EXPECT_EQ(shown(), "9997-10000");
}

TEST_F(ListTest, GridShowsCompleteLinesAfterScrolling) {
    open({480, 500}, {.column = 4});
    show(40);
    wait(1);
    scrollTo(650);
    EXPECT_EQ(shown(), "21-36");
    show(23);
    EXPECT_EQ(shown(), "9-23");
}

// A hinted entry that is completely in sight causes no scrolling: the middle of entry 4 stays at 3
// * 130 + 65 = 455. Others go to the top edge, as 30 does, unless the list ends too early. 100
// rows make 13000, so the offset stops at 13000 - 630 = 12370, and the middle of entry 98 is at
// 12675 - 12370 = 305.
TEST_F(ListTest, ListOpensAtHintedEntry) {
    const struct {
        int column, count, hint;
        std::string shown;
        float top;  // distance of the entry's middle from the top
    } cases[] = {
        {1, 100, 4, "1-6", 455}, {1, 100, 30, "30-35", 65}, {1, 100, 98, "95-100", 305},
        {1, 5, 5, "1-5", 565},   {4, 59, 40, "37-59", 65},  {4, 41, 41, "21-41", 565},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.hint);
        open({480, 630}, {.column = c.column, .hintGetter = [&c] { return c.hint; }});
        show(c.count);
        wait(1);
        EXPECT_EQ(shown(), c.shown);
        EXPECT_EQ(placeOf(c.hint).y, c.top);
    }
}

// The data can change while the list is still adding its first views.
TEST_F(ListTest, RowsAreCorrectWhenDataChangesWhileListFills) {
    const auto openNearTheEnd = [this] {
        open({300, 500}, {.hint = 98});
        show(100);
        wait(0.05f);
    };
    openNearTheEnd();
    // Comes 0.05 seconds into the first fill. Both calls of show() are expected to report a
    // finish, and no row may be missing or doubled.
    show(100);
    wait(1);
    EXPECT_EQ(shown(), "97-100");
    EXPECT_EQ(finished, 2);

    openNearTheEnd();
    // The hint 98 is now beyond the end, so the list opens at its last rows instead.
    show(96);
    wait(1);
    EXPECT_EQ(shown(), "93-96");

    openNearTheEnd();
    show(0);
    wait(1);
    EXPECT_EQ(shown(), "");

    // The number of entries changes without a call of updateByDataList().
    int count = 100;
    // The creator reads `data` by index, so it must be filled before the list starts. Later just
    // the counter shrinks: the list has to ask it again during the fill instead of relying on the
    // first answer.
    data = entries(100);
    open({300, 500}, {.dataCounter = [&count] { return count; },
                      .viewCreator = rowViews<Row>([this](int index) { return data.at(size_t(index - 1)); })})
        .setDataList();
    wait(0.05f);
    count = 3;
    wait(1);
    EXPECT_EQ(shown(), "1-3");
}

TEST_F(ListTest, ListContinuesFillingAfterReturnToScene) {
    open({300, 500}, {});
    show(100);
    wait(0.05f);
    // This pointer keeps the scroll view and its list alive while they are outside the scene.
    // Without it, removeFromParent() could destroy them.
    const auto held = scrollView->shared_from_this();
    held->removeFromParent();
    wait(1);
    EXPECT_EQ(finished, 0);
    scene().addChild(held);
    wait(1);
    EXPECT_EQ(shown(), "1-5");
    EXPECT_EQ(finished, 1);
    drag({150, 100}, {150, 400});
    EXPECT_NE(shown(), "1-5");
}

TEST_F(ListTest, NextPageIsRequestedAtBottom) {
    int asked = 0;
    open({300, 500}, {.scrollHandler = [&asked](ScrollView::Event event, int) {
             if (event != ScrollView::Event::BottomReached) return false;
             ++asked;
             return true;
         }});
    show(20);
    wait(1);
    // 20 rows make 2600, so the bottom is at 2600 - 500 = 2100 and 500 is still far from it.
    scrollTo(500);
    EXPECT_EQ(asked, 0);
    scrollView->scrollToBottom();
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(shown(), "17-20");
    // The longer list keeps its offset of 2100, so the player continues where the new page begins:
    // row 20 ends at 2600, the lower edge of the view.
    show(40);
    EXPECT_EQ(shown(), "17-20");
    scrollTo(2600);
    EXPECT_EQ(shown(), "21-24");
}

TEST_F(ListTest, ViewsCanBeSwappedHiddenAndRemoved) {
    open({300, 500}, {});
    show(10);
    wait(1);
    Node &first = *list->getViewByIndex(1), &third = *list->getViewByIndex(3);
    const Vec place = third.getPosition();
    list->swapNode(first, third);
    EXPECT_EQ(list->getIndex(first), 3);
    EXPECT_EQ(first.getPosition(), place);
    // Names belong to the place: the third of the shown views is called "updateItem3".
    EXPECT_EQ(first.getName(), "updateItem3");
    EXPECT_EQ(list->getViewByIndex(1), &third);

    // With false, the views are hidden but kept. The check of the parent below shows that `first`
    // is still in the list after the refill.
    list->clearNode(false);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(scrollView->getInnerSize().height, 500);
    show(10);
    EXPECT_EQ(shown(), "1-4");
    EXPECT_EQ(first.getParent(), list);
    // With true, the views leave the list, so `first` and `third` must not be used from here on.
    list->clearNode(true);
    EXPECT_EQ(list->getChildren().size(), 0u);
    show(2);
    EXPECT_EQ(shown(), "1-2");
}

TEST_F(ListTest, FinishHandlerRunsForEmptyList) {
    open({300, 500}, {});
    show(0);
    // Even without any rows, the handler runs later and not inside show().
    EXPECT_EQ(finished, 0);
    wait(0.1f);
    EXPECT_EQ(finished, 1);
}

// ---------------------------------------------------------------- showRows()

struct TallRow : Row {
    // showRows() passes its extra arguments on to the rows, which is how `choose` gets here.
    explicit TallRow(std::function<void(int)> choose = nullptr) : choose(std::move(choose)) {
        setContentSize({200, 50});
    }
    std::function<void(int)> choose;
};
struct NumberRow : Node {
    NumberRow() { setContentSize({90, 30}); }
    // Takes no index, unlike Row::setModel(); showRows() accepts both forms.
    void setModel(int number) { shown = number; }
    int shown = 0;
};

TEST_F(ListTest, RowsHaveTheirOwnSizeAndGapOfScrollView) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 230}));
    scrollView->setGap(10);
    data = entries(100);
    list = &showRows<TallRow>(*scrollView, data);
    wait(1);
    EXPECT_EQ(shown(), "1-5");
    // Each row takes 50 + 10 = 60. Half of the gap lies above a row, so the middle of the second
    // is at 60 + 5 + 25 = 90.
    EXPECT_EQ(scrollView->getInnerSize().height, 6000);
    EXPECT_EQ(placeOf(2), (Vec{150, 90}));

    auto& grid = scene().add(create<ScrollView>(Size{300, 230}));
    grid.setGap(10);
    grid.setRowGap(20);
    grid.setColumns(3);
    // A set can't be accessed by index, so this also checks a range other than a vector. Cells
    // take 90 + 10 by 30 + 20. Entry 4 starts the second of two lines, so its middle is at x = 50
    // and 25 above the lower end.
    auto& cells = showRows<NumberRow>(grid, std::set{5, 6, 7, 8});
    wait(1);
    EXPECT_EQ(cells.getViewByIndex<NumberRow>(4)->shown, 8);
    EXPECT_EQ(cells.getPosByIndex(4), (Vec{50, 25}));
}

TEST_F(ListTest, ListKeepsScrollPositionWhenShownAgain) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 230}));
    int chosen = 0;
    const auto show = [&](int count) {
        data = entries(count);
        return list = &showRows<TallRow>(*scrollView, data, [&chosen](int index) { chosen = index; });
    };
    const auto* before = show(100);
    wait(1);
    scrollTo(1000);
    auto* row = list->getViewByIndex<TallRow>(22);
    // Rows of the same class make showRows() return the existing list. Its offset of 1000 / 50 =
    // 20 rows remains valid with 60 entries, and row 22 keeps its view.
    EXPECT_EQ(show(60), before);
    EXPECT_EQ(shown(), "21-25");
    EXPECT_EQ(list->getViewByIndex<TallRow>(22), row);
    row->choose(22);
    EXPECT_EQ(chosen, 22);
    show(0);
    EXPECT_TRUE(scrollView->isEmpty());
}

TEST_F(ListTest, EnlargedListShowsMoreRowsAndKeepsPosition) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 100}));
    data = entries(100);
    list = &showRows<TallRow>(*scrollView, data);
    wait(1);
    scrollTo(500);
    EXPECT_EQ(shown(), "11-12");
    // The upper edge stays at 500, and the added height is filled below: 500 to 750 covers rows 11
    // to 15.
    scrollView->setContentSize({300, 250});
    EXPECT_EQ(shown(), "11-15");
}

TEST_F(ListTest, RowsShowCurrentValuesOfTransformedRange) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 100}));
    std::vector<int> numbers(100, 1);
    int factor = 1;
    // The transformed range computes a value when it is read, and it refers to `numbers` and
    // `factor`, which must outlive the list. Row 52 comes into sight after the factor has changed,
    // so it shows 1 * 7.
    auto& rows = showRows<NumberRow>(*scrollView, numbers | std::views::transform([&](int n) { return n * factor; }));
    wait(1);
    factor = 7;
    scrollTo(1500);
    EXPECT_EQ(rows.getViewByIndex<NumberRow>(52)->shown, 7);
}

TEST_F(ListTest, RowsOfNewClassReplaceOldList) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 230}));
    showRows<TallRow>(*scrollView, entries(3));
    wait(1);
    auto& numbers = showRows<NumberRow>(*scrollView, std::vector{4, 5});
    wait(1);
    EXPECT_EQ(numbers.getViewByIndex<NumberRow>(2)->shown, 5);
    // The old list must be gone from the inner node, not just hidden behind the new one.
    EXPECT_EQ(scrollView->getInner().getChildren().size(), 1u);
}

TEST_F(ListTest, ListOpensAtEntryOnlyFirstTime) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 100}));
    const auto show = [this](int at) {
        data = entries(100);
        list = &showRows<TallRow>(*scrollView, data);
        // Works after showRows() because the rows of a new list are still to come. The 0 asks for
        // no rows above the entry. In the second call the list is already open, so openAt(3)
        // doesn't move it.
        list->openAt(at, 0);
    };
    show(41);
    wait(1);
    EXPECT_EQ(shown(), "41-43");
    show(3);
    EXPECT_EQ(shown(), "41-42");
}

TEST_F(ListTest, ListOpensWithPreviousRowAboveEntry) {
    scrollView = &scene().add(create<ScrollView>(Size{300, 100}));
    data = entries(100);
    list = &showRows<TallRow>(*scrollView, data);
    // Without a second argument, one row stays above the entry: 2 and 3 are in sight, and the
    // first fill adds 4.
    list->openAt(3);  // two rows fit into the view
    wait(1);
    EXPECT_EQ(shown(), "2-4");
}

// Otherwise, the player's click would meet an entry at which he doesn't aim.
TEST_F(ListTest, RowUnderMouseKeepsItsPlaceWhenOthersChangeList) {
    struct ButtonRow : NumberRow {
        ButtonRow() {
            onTap([] {});
        }
        void setModel(int number, int index) {
            NumberRow::setModel(number);
            rank = index;
        }
        int rank = 0;
    };
    const Size column{90, 150}, line{450, 30}, grid{180, 90};
    // A row is held by exchanging it with the one that would take its place. In "a new entry",
    // entry 2 would slip to place 3, so it is exchanged with 1: {4, 1, 2, 3} becomes {4, 2, 1, 3}.
    // If the entry is gone, its place stays empty for a while. If the list no longer reaches the
    // place, the plain order applies. Equal entries can't be told apart, so they aren't exchanged
    // either.
    const struct {
        const char* what;
        Size view;
        int columns;
        std::vector<int> before;
        int place;
        std::vector<int> after, shown;  // 0: an empty place
    } cases[] = {
        {"a new entry", column, 1, {1, 2, 3}, 2, {4, 1, 2, 3}, {4, 2, 1, 3}},
        {"one entry less", column, 1, {1, 2, 3, 4}, 2, {2, 3, 4}, {3, 2, 4}},
        {"the list ends above the mouse", column, 1, {1, 2, 3}, 3, {2, 3}, {2, 3}},
        {"the row disappears", column, 1, {1, 2, 3}, 2, {1, 3, 4}, {1, 0, 4}},
        {"the last row disappears", column, 1, {1, 2}, 2, {1}, {1}},
        {"another order", line, 1, {1, 2, 3, 4}, 4, {4, 3, 2, 1}, {1, 3, 2, 4}},
        {"a grid", grid, 2, {1, 2, 3, 4, 5}, 4, {2, 3, 4, 5}, {2, 3, 5, 4}},
        {"entries without an id", column, 1, {0, 0, 0, 1}, 3, {0, 5, 6, 0}, {0, 5, 6, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        auto& view =
            scene().add(create<ScrollView>(c.view, c.view.height > 30 ? Direction::Vertical : Direction::Horizontal));
        view.setColumns(c.columns);
        const auto show = [&view](const std::vector<int>& numbers) {
            std::vector<int> shown;
            for (const auto* row : showRows<ButtonRow>(view, numbers).getAllViews<ButtonRow>()) {
                // A hidden row counts as 0, although 0 is also a real value in the last case. The
                // rank must follow the data even when the row stands at another place.
                shown.push_back(row->isVisible() ? row->shown : 0);
                EXPECT_EQ(numbers.at(size_t(row->rank - 1)), row->shown) << "a ranking must show the true rank";
            }
            return shown;
        };
        show(c.before);
        wait(1);
        Node& list = *view.getInner().getChildren().front();
        aimAt(list, "updateItem" + std::to_string(c.place));
        EXPECT_EQ(show(c.after), c.shown);
        // By then the empty place is filled, so there is a visible row for each entry again.
        wait(0.8f);
        EXPECT_EQ(std::ranges::count(list.getChildren(), true, &Node::isVisible), std::ssize(c.after));
        // A change after a click is probably the player's own.
        tapAt(list.need("updateItem1").worldBox().getCenterXY());
        EXPECT_EQ(show(c.before), c.before);
        // Clears the scene for the next case; `view` must not be used afterwards.
        view.removeFromParent();
    }
}

// When the list becomes shorter, it scrolls by itself.
TEST_F(ListTest, RowUnderMouseStaysThereWhenScrolledListBecomesShorter) {
    scrollView = &scene().add(create<ScrollView>(Size{90, 150}));
    std::vector<int> numbers(20);
    std::iota(numbers.begin(), numbers.end(), 1);
    struct ButtonRow : NumberRow {
        ButtonRow() {
            onTap([] {});
        }
    };
    list = &showRows<ButtonRow>(*scrollView, numbers);
    wait(1);
    scrollView->scrollToBottom();
    const Node& row = *list->getViewByIndex(18);
    // The place on the screen counts here, not the index. Entry 18 begins at 510 with the offset
    // 450, so it is 60 below the upper edge. With 19 entries the offset drops to 420 and entry 18,
    // now at index 17, begins at 480: again 60. Holding it at index 18 would move it down by one
    // row.
    const Vec place = row.worldBox().getCenterXY();
    aimAt(*list, row.getName());
    numbers.erase(numbers.begin());
    showRows<ButtonRow>(*scrollView, numbers);
    const auto rows = list->getAllViews<ButtonRow>();
    const auto held = std::ranges::find(rows, 18, &ButtonRow::shown);
    ASSERT_NE(held, rows.end());
    EXPECT_EQ((*held)->worldBox().getCenterXY(), place);
}

TEST_F(ListTest, RowsReturnToTheirOrderWhenMouseLeavesList) {
    struct ButtonRow : NumberRow {
        ButtonRow() {
            onTap([] {});
        }
    };
    scrollView = &scene().add(create<ScrollView>(Size{90, 150}));
    Node& outside = scene().add(create<Node>());
    outside.setPosition(scrollView->worldBox().getCenterXY() + Vec{500, 0});
    outside.setName("outside");
    std::vector<int> numbers(20);
    std::iota(numbers.begin(), numbers.end(), 1);
    list = &showRows<ButtonRow>(*scrollView, numbers);
    wait(1);
    aimAt(*list, "updateItem1");
    std::ranges::reverse(numbers);
    showRows<ButtonRow>(*scrollView, numbers);
    const auto first = [this] { return list->getAllViews<ButtonRow>().front()->shown; };
    // Without a click, the row is held as long as the mouse stays on it, however much time passes.
    wait(2);
    EXPECT_EQ(first(), 1);
    list->scrollTo(1);
    EXPECT_NE(list->getViewByIndex(1), nullptr) << "scrollTo() must find the exchanged row";
    scrollView->scrollToTop();
    aimAt(scene(), "outside");
    wait(1);
    EXPECT_EQ(first(), 20);

    // After a click beside the list, the player can soon aim at its rows again.
    aimAt(*list, "updateItem1");
    // Restores the ascending order, so entry 1 belongs at the top, but the mouse now holds entry
    // 20 there.
    std::ranges::reverse(numbers);
    showRows<ButtonRow>(*scrollView, numbers);
    EXPECT_EQ(first(), 20);
    for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
        Application::instance().input().push(phase, Touch::kMouse, outside.worldBox().getCenterXY());
        frame();
    }
    wait(0.6f);
    EXPECT_EQ(first(), 1);
}

TEST_F(ListTest, GridClosesGapWhenCellIsRemoved) {
    auto& view = scene().add(create<ScrollView>(Size{400, 200}));
    // `frameCount` limits the cells added per frame: three after the first frame, all seven after
    // the third. Four lines of 50 + 10 make the height of 240.
    auto& grid = ListLayer::addTo(
        view,
        {.itemWidth = 90, .itemHeight = 50, .spaceX = 10, .spaceY = 10, .column = 2, .itemCount = 7, .frameCount = 3});
    const auto fill = [&grid] {
        grid.starList([](int index) {
            auto node = create<Node>();
            node->setName("cell" + std::to_string(index));
            return node;
        });
    };
    fill();
    frame();
    EXPECT_EQ(grid.getAllViews().size(), 3u);
    wait(0.1f);
    EXPECT_EQ(grid.getAllViews().size(), 7u);
    EXPECT_EQ(view.getInnerSize().height, 240);
    // Unlike placeOf() of the fixture, this measures from the lower left corner. Two columns of
    // 100 are centered in 400, so their middles are at 150 and 250.
    const auto placeOf = [&](const char* name) {
        return view.convertToNodeSpace(grid.need(name).worldBox().getCenterXY());
    };
    EXPECT_EQ(placeOf("cell1"), (Vec{150, 170}));
    EXPECT_EQ(placeOf("cell4"), (Vec{250, 110}));
    grid.removeNode(1);
    EXPECT_EQ(grid.find("cell1"), nullptr);
    EXPECT_EQ(placeOf("cell4"), (Vec{150, 110}));
    fill();  // fills the grid again, which removes its old cells
    wait(0.1f);
    EXPECT_EQ(grid.getAllViews().size(), 7u);
}
