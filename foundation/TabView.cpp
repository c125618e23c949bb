/*
 * Builds tab pages on demand and keeps one visible at a time. Opening a page asks for permission,
 * creates it if needed, tells the old page that it is left and the new one that it is entered, and
 * then updates visibility. Pages stay in a map by name, so switching back reuses them.
 */
#include "TabView.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "Registry.h"
#include "Scene.h"
#include "Util/FindIn.h"

Node* TabView::getTabNode(const std::string& name) const { return findIn(m_tabNodes, name); }

std::shared_ptr<Node> TabView::createTabNode(const std::string& name) {
    const Registry::Entry* entry = Registry::find(name);
    return entry ? entry->make(nullptr) : nullptr;
}

Node* TabView::addTabNode(const std::string& name) {
    if (Node* known = getTabNode(name)) return known;
    const std::shared_ptr<Node> made = createTabNode(name);
    if (!made) return nullptr;
    Node& node = *made;
    if (m_hidesNewTabs) node.setVisible(false);
    EventDispatcher::instance().dispatcher(add_tab_node, name);
    m_tabNodes[name] = &node;
    Node& parent = m_tabNodeParent ? *m_tabNodeParent : m_csNode ? *m_csNode : *this;
    parent.addChild(made);
    made->setPlacement({});
    onAddTabNode(node, name);
    return &node;
}

Node* TabView::openTabNode(const std::string& name) {
    if (const Permission permission = canOpenTabNode(name); !permission.allowed) {
        // A refusal without an error stays silent: the page doesn't open and the player sees
        // nothing.
        if (permission.error.isError()) g_scene->handleErrorCode(permission.error);
        return nullptr;
    }
    Node* node = addTabNode(name);
    if (!node) {
        tellNotOpen(name);
        return nullptr;
    }
    // Opening the current page again also runs both hooks, first out and then in, on the same
    // page.
    if (Node* before = getTabNode(m_currentTab)) onTabNodeSwitchOut(*before, m_currentTab);
    m_currentTab = name;
    onTabNodeSwitchIn(*node, name);
    EventDispatcher::instance().dispatcher(open_tab_node, name);
    for (const auto& [other, page] : m_tabNodes) page->setVisible(page == node);
    return node;
}

void TabView::closeTabNode() {
    // The name is cleared before the hook runs, so a nested call from the hook finds no page to
    // close.
    const std::string name = std::exchange(m_currentTab, "");
    if (Node* page = getTabNode(name)) {
        onTabNodeSwitchOut(*page, name);
        page->setVisible(false);
    }
    m_tabButtons.forgetChoice();
}

std::string TabView::getCurSelectTab() const {
    const auto& key = m_tabButtons.getCurSelectTab();
    return key ? std::get<std::string>(*key) : "";
}
