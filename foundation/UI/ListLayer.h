#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

class ScrollView;

// A grid that builds all of its nodes, some a frame, and keeps them, for what the player himself arranges (SwapLayer).
// What shows data is one line, short or long:
//
//   showRows<DailyAchieveView>(need("scrollView"), quests.getAllAchieves());
class ListLayer : public Node {
public:
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;
        int itemCount = 0;   // for starList()
        int frameCount = 4;  // nodes a frame
    };
    template <class List = ListLayer>
    static List& addTo(ScrollView& scrollView, const Info& info) {
        auto list = create<List>(info);
        List& added = *list;
        place(std::move(list), scrollView);
        return added;
    }
    explicit ListLayer(const Info& info) : m_info(info) { arrange(); }

    void starList(std::function<std::shared_ptr<Node>(int index)> creator);
    void pushNode(std::shared_ptr<Node> node);
    void removeNode(int index);  // those behind it move up
    void swapNodes(int index1, int index2);
    const std::vector<std::shared_ptr<Node>>& getAllViews() const { return m_nodes; }
    void update(float dt) override;

private:
    static void place(std::shared_ptr<ListLayer> list, ScrollView& scrollView);
    void arrange();

    Info m_info;
    ScrollView* m_scrollView = nullptr;
    std::vector<std::shared_ptr<Node>> m_nodes;
    std::function<std::shared_ptr<Node>(int)> m_creator;
    int m_next = 1;  // the index to build
};
