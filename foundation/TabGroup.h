#pragma once

#include <functional>
#include <map>
#include <optional>

#include "TerrTabGroupBehaviour.h"

// A simple tab bar. Each tab has a key, and can have a node that is visible while the tab is selected. The button of a
// tab has the children `light` (selected) and `normal`.
template <class Key>
class TabGroup {
public:
    TabGroup() = default;
    TabGroup(const TabGroup&) = delete;
    TabGroup& operator=(const TabGroup&) = delete;

    void addTabNode(const Key& key, Node& tab, Node* content = nullptr) {
        tab.onTap([this, key] { selectTab(key); });
        setButtonSelected(tab, false);
        if (content) {
            content->setVisible(false);
            if (!content->getParent()) tab.addChild(content->shared_from_this());
        }
        m_tabNodes[key] = {&tab, content};
    }
    // Sets a function that is called before each change, with the current key (none at first) and the new one. It
    // returns false to prevent the change.
    void setTabChangeGuardian(std::function<bool(const std::optional<Key>& from, const Key& to)> guardian) {
        m_guardian = std::move(guardian);
    }
    void setOnCurrentTabChangedListener(std::function<void(const Key&)> listener) { m_listener = std::move(listener); }
    const std::optional<Key>& getCurrentTabKey() const { return m_currentTabKey; }

    void selectTab(const Key& target) {
        const auto tab = m_tabNodes.find(target);
        if (tab == m_tabNodes.end() || m_currentTabKey == target) return;
        if (m_guardian && !m_guardian(m_currentTabKey, target)) return;
        if (m_currentTabKey) show(m_tabNodes[*m_currentTabKey], false);
        show(tab->second, true);
        m_currentTabKey = target;
        if (m_listener) m_listener(target);
    }

private:
    struct Tab {
        Node* tab = nullptr;
        Node* content = nullptr;
    };
    static void show(const Tab& tab, bool isCurrent) {
        setButtonSelected(*tab.tab, isCurrent);
        if (tab.content) tab.content->setVisible(isCurrent);
    }

    std::map<Key, Tab> m_tabNodes;
    std::optional<Key> m_currentTabKey;
    std::function<bool(const std::optional<Key>&, const Key&)> m_guardian;
    std::function<void(const Key&)> m_listener;
};
