#pragma once

#include <functional>
#include <iterator>
#include <list>
#include <map>
#include <utility>
#include <vector>

#include "platform/Log.h"

// Objects in the order in which they were added, which can also be found by a key. For example, this keeps the last 30
// lines of a chat:
//
//   if (m_chat.getSize() == 30) m_chat.removeNode(m_chat.getFrontNode()->getId());
//   m_chat.addNode(line, line.getId());
template <class Node, class Key = Node>
class UpdateList {
public:
    UpdateList() = default;
    UpdateList(const UpdateList&) = delete;
    UpdateList& operator=(const UpdateList&) = delete;

    // Does nothing if the key already exists.
    void addNode(Node node, Key key) {
        if (!hasNode(key)) m_key.emplace(key, m_nodes.insert(m_nodes.end(), {key, std::move(node)}));
    }
    void addNode(Node node)
        requires std::is_same_v<Node, Key>
    {
        addNode(node, node);
    }
    // Returns the node after the removed one. Returns null if that was the last one or if the key doesn't exist.
    Node* removeNode(const Key& key) {
        const auto found = m_key.find(key);
        if (found == m_key.end()) return nullptr;
        const Place place = found->second;
        if (place == m_updated) m_updated = before(place);
        m_key.erase(found);
        return at(m_nodes.erase(place));
    }
    bool hasNode(const Key& key) const { return m_key.contains(key); }
    Node* getNode(const Key& key) { return at(placeOf(key)); }
    Node* getPreNode(const Key& key) {
        const Place place = placeOf(key);
        return place == m_nodes.end() ? nullptr : at(before(place));
    }
    Node* getFrontNode() { return at(m_nodes.begin()); }
    Node* getBackNode() { return at(before(m_nodes.end())); }
    std::vector<Node> getNodeList(const std::function<bool(const Node&)>& selector = nullptr) const {
        std::vector<Node> list;
        for (const auto& [key, node] : m_nodes) {
            if (!selector || selector(node)) list.push_back(node);
        }
        return list;
    }
    // Swaps the places of two nodes.
    void swapNode(const Key& a, const Key& b) {
        const auto first = m_key.find(a), second = m_key.find(b);
        if (first == m_key.end() || second == m_key.end()) return;
        std::swap(*first->second, *second->second);
        std::swap(first->second, second->second);
    }
    int getSize() const { return static_cast<int>(m_nodes.size()); }
    void clear() {
        m_nodes.clear();
        m_key.clear();
        m_updated = m_nodes.end();
    }
    void removeNodeBySelector(const std::function<bool(const Node&)>& selector) {
        for (Place next = m_nodes.begin(); next != m_nodes.end();) {
            const Place place = next++;
            if (selector(place->second)) removeNode(place->first);
        }
    }

    // Pairs of key and node, front to back.
    auto begin() const { return m_nodes.begin(); }
    auto end() const { return m_nodes.end(); }

    // Updates all nodes. A node that is added meanwhile is updated, too; a node that is removed isn't. If a node
    // throws, the error is reported and the others are still updated.
    void update(float dt) {
        m_updated = m_nodes.end();
        for (Place next = m_nodes.begin(); next != m_nodes.end(); next = after(m_updated)) {
            m_updated = next;
            Node node = next->second;  // a copy, because the node can remove itself from the list
            guarded([&] { node->update(dt); });
        }
        m_updated = m_nodes.end();
    }

private:
    using Place = typename std::list<std::pair<Key, Node>>::iterator;
    // m_nodes.end() also means the place before the first node.
    Place before(Place place) { return place == m_nodes.begin() ? m_nodes.end() : std::prev(place); }
    Place after(Place place) { return place == m_nodes.end() ? m_nodes.begin() : std::next(place); }
    Place placeOf(const Key& key) {
        const auto found = m_key.find(key);
        return found == m_key.end() ? m_nodes.end() : found->second;
    }
    Node* at(Place place) { return place == m_nodes.end() ? nullptr : &place->second; }

    std::list<std::pair<Key, Node>> m_nodes;
    std::map<Key, Place> m_key;
    Place m_updated = m_nodes.end();
};
