#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Node.h"
#include "platform/ScrollView.h"

inline constexpr Event<> list_finish{"list_finish"};  // a list has built its first views

// A long list or grid in a scroll view, with views only for what is seen: while the player scrolls, the same views
// show other data.
//
//   m_list = &RankPageListLayer::addTo(need<ScrollView>("scrollView"), {
//       .itemWidth = 400, .itemHeight = 60,
//       .dataCounter = [this] { return static_cast<int>(m_rows.size()); },
//       .viewCreator = rowViews<RankItemView>([this](int index) { return m_rows[index - 1]; }),
//   });
//   m_list->setDataList();
//
// Indexes count from 1.
class RankPageListLayer : public Node {
public:
    // Without a view it makes one for the index; with one it makes that show the index.
    using ViewCreator = std::function<std::shared_ptr<Node>(int index, Node* view)>;
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;         // items a row of a vertical list, items a column of a horizontal one
        float inteval = 0.02f;  // seconds between two views of the first fill
        ScrollView::Direction direction = ScrollView::Direction::Vertical;
        int hint = 0;  // brought into view by the first fill; 0: none
        std::function<int()> hintGetter;
        std::function<int()> dataCounter;
        ViewCreator viewCreator;
        std::function<void()> finishHandler;
        std::function<bool(ScrollView::Event, int index)> scrollHandler;  // true: the views stay as they are
    };

    static RankPageListLayer& addTo(ScrollView& scrollView, Info info);
    RankPageListLayer(ScrollView& scrollView, Info info);

    // Shows the data as it is now: the first time view after view, then at once.
    void setDataList();
    void updateByDataList();  // without finishHandler
    // Hides the views, or drops them.
    void clearNode(bool remove, bool cleanup = true);
    void swapNode(Node& view1, Node& view2);

    bool isInited() const { return m_isInited; }
    const std::vector<std::shared_ptr<Node>>& getAllViews() const { return m_views; }  // by slot; may hold null
    Node* getViewByIndex(int index) const;                                             // null when it is not seen
    int getIndex(const Node& view) const;                                              // 0: shows nothing
    Vec getPosByIndex(int index) const;

private:
    struct Range {
        int first, last;
    };
    void initItemView();
    void updateItemView();
    void createStep(int slot, int start, int count);
    void finish();
    void onScrollEvent(ScrollView::Event event);
    void refreshContentSize(int itemCount);
    int applyHint(int count);
    Range visibleRange() const;
    void put(Node& view, int slot, int index);

    bool isVertical() const { return m_info.direction == ScrollView::Direction::Vertical; }
    float pitchX() const { return m_info.itemWidth + m_info.spaceX; }
    float pitchY() const { return m_info.itemHeight + m_info.spaceY; }
    int poolSize() const;

    ScrollView& m_scrollView;
    Info m_info;
    std::vector<std::shared_ptr<Node>> m_views;
    std::vector<int> m_indexes;  // what each slot shows
    int m_itemCount = -1, m_startIndex = 1;
    bool m_isInited = false, m_initing = false, m_needReload = false;
};

// Views of one class, which show their data through setModel(data, index).
template <class View, class GetData>
RankPageListLayer::ViewCreator rowViews(GetData getData) {
    return [getData](int index, Node* view) -> std::shared_ptr<Node> {
        auto made = view ? nullptr : create<View>();
        View& row = view ? static_cast<View&>(*view) : *made;
        row.setModel(getData(index), index);
        return made;
    };
}
