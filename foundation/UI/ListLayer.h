#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

class ScrollView;

// A grid that keeps a node for each entry. It is for lists that the player arranges himself, see SwapLayer. For other
// lists, use showRows():
//
//   showRows<DailyAchieveView>(need("scrollView"), quests.getAllAchieves());
class ListLayer : public Node {
public:
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;
        int itemCount = 0;   // how many nodes starList() creates
        int frameCount = 4;  // how many nodes are created per frame
    };
    template <class List = ListLayer>
    static List& addTo(ScrollView& scrollView, const Info& info) {
        auto list = create<List>(info);
        List& added = *list;
        place(std::move(list), scrollView);
        return added;
    }
    explicit ListLayer(const Info& info) : m_info(info) { arrange(); }

    // Removes all nodes and creates new ones, a few in each frame. Indexes count from 1.
    void starList(std::function<std::shared_ptr<Node>(int index)> creator);
    void pushNode(std::shared_ptr<Node> node);
    void removeNode(int index);  // the nodes after it move up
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
    int m_next = 1;  // index of the next node to create
};
