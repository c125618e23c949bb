#pragma once

#include <functional>
#include <memory>
#include <ranges>
#include <typeinfo>
#include <utility>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Node.h"
#include "platform/ScrollView.h"

inline constexpr Event<> list_finish{"list_finish"};  // a list has built its first views, of which there are some

// What showRows() puts into a scroll view, in whose direction it runs: a list or grid, however long. It has views only
// for what is seen: while the player scrolls, the same views show other entries.
//
// Indexes count from 1. Tests and tables find the views as "scrollView.updateItem1", "scrollView.updateItem2" ...
class RankPageListLayer : public Node {
public:
    // Without a view it makes one for the index; with one it makes that show the index.
    using ViewCreator = std::function<std::shared_ptr<Node>(int index, Node* view)>;
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;         // items a row of a vertical list, items a column of a horizontal one
        float inteval = 0.02f;  // seconds between two views of the first fill
        int hint = 0;           // the first fill scrolls to it
        std::function<int()> hintGetter;
        std::function<int()> dataCounter;
        ViewCreator viewCreator;
        std::function<void()> finishHandler;  // every setDataList() ends with it
        // Hears every scroll event, with an index well beyond what is seen; true: the views stay as they are.
        std::function<bool(ScrollView::Event, int index)> scrollHandler;
    };

    static RankPageListLayer& addTo(ScrollView& scrollView, Info info);
    // The one that stands in a scroll view for rows of this class, or else a new one, of the size of its first row.
    static RankPageListLayer& in(Node& scrollView, const std::type_info& row,
                                 const std::function<std::shared_ptr<Node>()>& make);
    RankPageListLayer(ScrollView& scrollView, Info info);
    void init() override;
    void update(float dt) override;

    // Shows the data as it is now: the first time view after view, then at once.
    void setDataList();
    void updateByDataList();  // the same without finishHandler
    void updateItemView();    // the same for as many entries as before
    void scrollTo(int index);
    // Where the list opens, below so many lines: it fades at its beginning. It does nothing once rows have come up.
    void openAt(int index, int linesBefore = 1);
    // The player has scrolled to the end: there may be more to ask for.
    void onEnd(std::function<void()> handler);

    // Shows these entries, in views that `make` gives.
    template <class Data, class Make>
    void setDataList(Data data, Make make);
    template <class View, class Data>
    void setDataList(Data data) {
        setDataList(std::move(data), [] { return create<View>(); });
    }

    // Hides the views or drops them; without clean-up they can be used again.
    void clearNode(bool remove, bool cleanup = true);
    void swapNode(Node& view1, Node& view2);

    bool isInited() const { return m_isInited; }
    // The views that show something, in their order.
    template <class View = Node>
    std::vector<View*> getAllViews() const {
        std::vector<View*> views;
        for (const Slot& slot : m_slots) {
            if (slot.index > 0) views.push_back(static_cast<View*>(slot.view.get()));
        }
        return views;
    }
    // Null when the entry is out of sight.
    template <class View = Node>
    View* getViewByIndex(int index) const {
        return static_cast<View*>(findView(index));
    }
    int getIndex(const Node& view) const;  // 0: it shows nothing
    Vec getPosByIndex(int index) const;    // of an item's middle

private:
    struct Slot {
        std::shared_ptr<Node> view;
        int index = 0;  // 0: hidden
    };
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
    std::shared_ptr<Node> m_firstRow;  // until it is shown
    std::vector<Slot> m_slots;
    int m_itemCount = 0, m_startIndex = 1, m_linesBeforeHint = 0;
    int m_filled = 0, m_toFill = 0;  // slots of the first fill
    float m_fillTime = 0;
    bool m_isInited = false;
};

// Views for a list, made by `make`, which show what `getData` gives for an index.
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

template <class Data, class Make>
void RankPageListLayer::setDataList(Data data, Make make) {
    const auto entries = std::make_shared<Data>(std::move(data));
    m_info.dataCounter = [entries] { return static_cast<int>(std::ranges::distance(*entries)); };
    m_info.viewCreator = rowViews(
        [entries](int index) -> decltype(auto) { return *std::ranges::next(std::ranges::begin(*entries), index - 1); },
        std::move(make));
    setDataList();
}
