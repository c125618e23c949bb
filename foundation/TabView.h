#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "ErrorCode.h"
#include "TerrTabGroupBehaviour.h"
#include "View.h"

inline constexpr Event<std::string> add_tab_node{"add_tab_node"};  // a tab page's module path
inline constexpr Event<std::string> open_tab_node{"open_tab_node"};

// Tab pages, made when they are first opened, and tab buttons that light up. Pages are named by their module path.
// Those behind the open one stay and hear on, so a page asks isShown() before it opens anything by itself.
class TabView : public View {
public:
    Node* getTabNode(const std::string& name) const;
    // Null when there is no such page yet.
    Node* addTabNode(const std::string& name);
    // Null when canOpenTabNode() refuses, and for a page that is still to come; the player is then told why.
    Node* openTabNode(const std::string& name);
    // Shows no page. The tab that is lit can be tapped again.
    void closeTabNode();

    // `onSelected` decides whether the button may be chosen; none accepts.
    void addTabButton(const std::string& name, Node& button, std::function<bool()> onSelected = nullptr) {
        m_tabButtons.addTabButton(name, button, std::move(onSelected));
    }
    void selectTabButton(const std::string& name) { m_tabButtons.selectTabButton(name); }
    void lightTabButton(const std::string& name) { m_tabButtons.lightTabButton(name); }
    std::string getCurSelectTab() const;  // empty: none yet

protected:
    struct Permission {
        bool allowed = true;
        ErrorCode error;
    };
    virtual Permission canOpenTabNode(const std::string& /*name*/) { return {}; }
    // Makes a page; by default the registered view of that path, without an argument. Null: it is still to come.
    virtual std::shared_ptr<Node> createTabNode(const std::string& name);
    virtual void onAddTabNode(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchIn(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchOut(Node&, const std::string& /*name*/) {}

    Node* m_tabNodeParent = nullptr;  // in whose middle pages lie; else the layout, else the view
    bool m_hidesNewTabs = false;      // until they are opened

private:
    std::map<std::string, Node*> m_tabNodes;
    std::string m_currentTab;
    TerrTabGroupBehaviour m_tabButtons;
};
