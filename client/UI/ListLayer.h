#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"
#include "platform/ScrollView.h"

// A grid in a scroll view that builds all of its nodes, some a frame, and keeps them. For short lists; long ones are a
// RankPageListLayer.
class ListLayer : public Node {
public:
    struct Info {
        float itemWidth = 100, itemHeight = 100;
        float spaceX = 20, spaceY = 30;
        int column = 1;
        int itemCount = 0;
        int frameCount = 4;  // nodes a frame
    };
    static ListLayer& addTo(ScrollView& scrollView, Info info);
    ListLayer(ScrollView& scrollView, Info info) : m_scrollView(scrollView), m_info(info) {}

    void starList(std::function<std::shared_ptr<Node>(int index)> creator);
    void pushNode(std::shared_ptr<Node> node);
    void removeNode(int index);  // those behind it move up
    const std::vector<std::shared_ptr<Node>>& getAllViews() const { return m_nodes; }
    void update(float dt) override;

private:
    void arrange();
    ScrollView& m_scrollView;
    Info m_info;
    std::vector<std::shared_ptr<Node>> m_nodes;
    std::function<std::shared_ptr<Node>(int)> m_creator;
    int m_next = 1;
};
