/*
 * Fills a grid over several frames and computes all positions again after each change. The order
 * of m_nodes alone decides the cell of a node, so adding, removing and swapping only edit this
 * list and then call arrange().
 */
#include "UI/ListLayer.h"

#include <algorithm>

#include "platform/ScrollView.h"

void ListLayer::place(std::shared_ptr<ListLayer> list, ScrollView& scrollView) {
    ListLayer& added = scrollView.getInner().add(std::move(list));
    added.m_scrollView = &scrollView;
    // The constructor arranged the grid without a scroll view, so the inner size still has to be
    // set.
    added.arrange();
}

void ListLayer::starList(std::function<std::shared_ptr<Node>(int)> creator) {
    m_creator = std::move(creator);
    while (!m_nodes.empty()) removeNode(1);
    m_next = 1;
    scheduleUpdate();
}

void ListLayer::update(float) {
    for (int i = 0; i < m_info.frameCount && m_next <= m_info.itemCount; ++i) {
        // The index advances even if the creator returns null. Such an entry leaves no empty cell,
        // and the following nodes move up.
        if (auto node = m_creator(m_next++)) pushNode(std::move(node));
    }
    if (m_next > m_info.itemCount) scheduleUpdate(false);
}

void ListLayer::pushNode(std::shared_ptr<Node> node) {
    // arrange() places nodes by the middle of their cell.
    node->setAnchorPoint({0.5f, 0.5f});
    m_nodes.push_back(node);
    addChild(std::move(node));
    arrange();
}

void ListLayer::removeNode(int index) {
    if (index < 1 || index > static_cast<int>(m_nodes.size())) return;
    const auto place = m_nodes.begin() + index - 1;
    (*place)->removeFromParent();
    m_nodes.erase(place);
    arrange();
}

// Both indexes must be between 1 and the number of nodes.
void ListLayer::swapNodes(int index1, int index2) {
    std::swap(m_nodes[static_cast<size_t>(index1 - 1)], m_nodes[static_cast<size_t>(index2 - 1)]);
    arrange();
}

void ListLayer::arrange() {
    const float px = m_info.itemWidth + m_info.spaceX, py = m_info.itemHeight + m_info.spaceY;
    const size_t columns = static_cast<size_t>(std::max(1, m_info.column));
    // Counts the expected nodes too, so that the scroll height is right from the start and doesn't
    // grow while nodes are created.
    const size_t count = std::max(m_nodes.size(), static_cast<size_t>(m_info.itemCount));
    // Rounds up: 7 nodes in 3 columns need (7 + 2) / 3 = 3 rows.
    const size_t rows = (count + columns - 1) / columns;
    setContentSize({px * static_cast<float>(columns), py * static_cast<float>(rows)});
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        const float column = static_cast<float>(i % columns), row = static_cast<float>(i / columns);
        m_nodes[i]->stopAllActions();  // the node may still be moving to its previous place
        // Rows count from the top, while y grows upwards. In 3 columns, the fifth node is in
        // column 1 and row 1, at 1.5 cells from the left and from the top.
        m_nodes[i]->setPosition((column + 0.5f) * px, getContentSize().height - (row + 0.5f) * py);
    }
    if (!m_scrollView) return;
    m_scrollView->setInnerSize({0, getContentSize().height});
    setPlacement({.top = 0});
}
