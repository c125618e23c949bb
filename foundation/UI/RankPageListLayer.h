#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <ranges>
#include <typeinfo>
#include <utility>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Node.h"
#include "platform/ScrollView.h"

inline constexpr Event<> list_finish{"list_finish"};  // a list that isn't empty has created its first views

// The list or grid that showRows() creates in a ScrollView. It needs few views: while the player scrolls, the same
// views show other entries.
//
// Indexes count from 1. Tests and roads find the views as "scrollView.updateItem1", "scrollView.updateItem2" ... These
// numbers count the places on the screen, not the entries.
//
// When others change the list, the row of the button under the mouse keeps its place, so that a click meets the row at
// which the player aims. If the row has disappeared, its place stays empty for a moment. This needs entries that are
// ids, or have an `id` or a function getId().
class RankPageListLayer : public Node {
public:
    // If `view` is null, creates a view for this index. Otherwise makes `view` show this index, and returns null.
    using ViewCreator = std::function<std::shared_ptr<Node>(int index, Node* view)>;
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;         // items per row of a vertical list, or per column of a horizontal one
        float inteval = 0.02f;  // seconds between two new views when the list is shown for the first time
        int hint = 0;           // this entry is visible when the list opens; 0: the entry from hintGetter
        std::function<int()> hintGetter;
        std::function<int()> dataCounter;
        ViewCreator viewCreator;
        // Called at the end of each setDataList(), but the first time only some time after the last view has been
        // created.
        std::function<void()> finishHandler;
        // Called for each scroll event. `index` is about two screens after the first visible entry. Returns true to
        // leave the views unchanged.
        std::function<bool(ScrollView::Event, int index)> scrollHandler;
    };

    static RankPageListLayer& addTo(ScrollView& scrollView, Info info);
    // Returns the list in the scroll view if its rows have the class `row`. Otherwise creates a new list. `make`
    // creates the first row, and each row gets as much room as the first one needs.
    static RankPageListLayer& in(Node& scrollView, const std::type_info& row,
                                 const std::function<std::shared_ptr<Node>()>& make);
    RankPageListLayer(ScrollView& scrollView, Info info);
    void init() override;
    void update(float dt) override;

    // Shows the current data. The first time, the views appear one after another, later all at once.
    void setDataList();
    void updateByDataList();  // like setDataList(), but doesn't call finishHandler
    void updateItemView();    // like updateByDataList(), for changes that keep the number of entries
    void scrollTo(int index);
    // Sets the entry at which the list opens, with `linesBefore` lines visible above it. Does nothing if the list is
    // empty or already shows rows.
    void openAt(int index, int linesBefore = 1);
    // Sets a function that is called when the player has scrolled to the end, for example to request more entries.
    void onEnd(std::function<void()> handler);

    // Shows these entries, in views that `make` creates.
    template <class Data, class Make>
    void setDataList(Data data, Make make);
    template <class View, class Data>
    void setDataList(Data data) {
        setDataList(std::move(data), [] { return create<View>(); });
    }

    // Empties the list. With `remove`, the views are removed, otherwise they are hidden. For `cleanup`, see
    // Node::removeFromParent().
    void clearNode(bool remove, bool cleanup = true);
    void swapNode(Node& view1, Node& view2);

    bool isInited() const { return m_isInited; }
    // Returns the views that show an entry, in the order of the list.
    template <class View = Node>
    std::vector<View*> getAllViews() const {
        std::vector<View*> views;
        for (const Slot& slot : m_slots) {
            if (slot.index > 0) views.push_back(static_cast<View*>(slot.view.get()));
        }
        return views;
    }
    // Returns null if no view shows the entry, for example because it is outside the visible area.
    template <class View = Node>
    View* getViewByIndex(int index) const {
        return static_cast<View*>(findView(index));
    }
    int getIndex(const Node& view) const;  // 0 if the view shows no entry
    Vec getPosByIndex(int index) const;    // the middle of the item

private:
    struct Slot {
        std::shared_ptr<Node> view;
        int index = 0;  // 0: hidden
    };
    // Called before the list shows entries with these ids. Exchanges the places of two entries, so that the row of the
    // button under the mouse keeps its place. This lasts until the mouse leaves the list, or the ids change again.
    void holdRow(std::vector<int64_t> ids);
    // Returns the index of the entry at this place, or the other way round.
    int exchanged(int index) const;
    void leaveGap(int index);
    int indexAt(Vec world) const;  // can be above the number of entries; 0: beside the list
    void startFill();
    void showRange(bool bindsAll);
    void show(int place, int index, bool binds);
    void onScrollEvent(ScrollView::Event event);
    void refreshContentSize();
    void scrollToHint();
    void moveTo(int index, int linesBefore);
    Node* findView(int index) const;

    // A line is a row of a vertical list and a column of a horizontal one.
    bool isVertical() const { return m_scrollView.getDirection() != ScrollView::Direction::Horizontal; }
    float pitchX() const { return m_info.itemWidth + m_info.spaceX; }
    float pitchY() const { return m_info.itemHeight + m_info.spaceY; }
    float linePitch() const { return isVertical() ? pitchY() : pitchX(); }
    float viewLength() const;
    float scrolledLength() const;
    int lineCount() const { return (m_itemCount + m_info.column - 1) / m_info.column; }
    int shownLines() const;

    ScrollView& m_scrollView;
    Info m_info;
    const std::type_info* m_row = nullptr;
    std::shared_ptr<Node> m_firstRow;  // created to measure the room for each row; becomes the first view
    std::vector<Slot> m_slots;
    int m_itemCount = 0, m_startIndex = 1, m_linesBeforeHint = 0;
    int m_filled = 0, m_toFill = 0;  // how many views the first fill has created, and how many it creates in all
    float m_fillTime = 0;
    bool m_isInited = false;
    std::vector<int64_t> m_ids;       // the ids of the entries, if they have any
    std::pair<int, int> m_exchanged;  // indexes of two entries that are shown in each other's place, see holdRow()
    int m_gap = 0;                    // index of the entry that is hidden for a moment, see leaveGap()
};

// Returns a function that creates views with `make` and shows the entries that `getData` returns for an index.
template <class GetData, class Make>
RankPageListLayer::ViewCreator rowViews(GetData getData, Make make) {
    return [getData, make](int index, Node* view) -> std::shared_ptr<Node> {
        auto made = view ? nullptr : make();
        auto& row = view ? static_cast<typename decltype(made)::element_type&>(*view) : *made;
        if constexpr (requires { row.setModel(getData(index), index); })
            row.setModel(getData(index), index);
        else
            row.setModel(getData(index));
        return made;
    };
}
template <class View, class GetData>
RankPageListLayer::ViewCreator rowViews(GetData getData) {
    return rowViews(std::move(getData), [] { return create<View>(); });
}

// Returns the id of an entry. The entry can be an id itself.
template <class Entry>
int64_t idOf(const Entry& entry)
    requires requires { entry.getId(); } || requires { entry.id + 0; } || std::integral<Entry>
{
    if constexpr (std::integral<Entry>)
        return entry;
    else if constexpr (requires { entry.getId(); })
        return entry.getId();
    else
        return entry.id;
}

// Returns the container with the entries. For a view of std::views::transform, this is the container behind it.
template <class Entries>
Entries& sourceOf(Entries& entries) {
    return entries;
}
template <std::copy_constructible Source, class Function>
auto sourceOf(std::ranges::transform_view<Source, Function>& entries) {
    return entries.base();
}

template <class Data, class Make>
void RankPageListLayer::setDataList(Data data, Make make) {
    const auto entries = std::make_shared<Data>(std::move(data));
    m_info.dataCounter = [entries] { return static_cast<int>(std::ranges::distance(*entries)); };
    m_info.viewCreator = rowViews(
        [entries](int index) -> decltype(auto) { return *std::ranges::next(std::ranges::begin(*entries), index - 1); },
        std::move(make));
    auto&& source = sourceOf(*entries);
    if constexpr (requires { idOf(*std::ranges::begin(source)); }) {
        std::vector<int64_t> ids;
        for (const auto& entry : source) ids.push_back(idOf(entry));
        holdRow(std::move(ids));
    }
    setDataList();
}
