#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "ErrorCode.h"
#include "TerrTabGroupBehaviour.h"
#include "View.h"

inline constexpr Event<std::string> add_tab_node{"add_tab_node"};  // name of the new tab page
inline constexpr Event<std::string> open_tab_node{"open_tab_node"};

// Base class of views with tab pages and tab buttons. The name of a page is its module path, unless the class overrides
// createTabNode(). A page is created when it is first opened, and then stays. It also receives events while another
// page is open, so a page must check isShown() before it opens a dialog that the player didn't ask for.
class TabView : public View {
public:
    Node* getTabNode(const std::string& name) const;
    // Creates the page if necessary. Returns null if there is no such page yet.
    Node* addTabNode(const std::string& name);
    // Opens the page. If canOpenTabNode() refuses or there is no such page yet, the player sees the reason, and the
    // function returns null.
    Node* openTabNode(const std::string& name);
    // Hides the current page. Its button can then be tapped again.
    void closeTabNode();

    // `onSelected` is called when the button is selected. It returns false to prevent this.
    void addTabButton(const std::string& name, Node& button, std::function<bool()> onSelected = nullptr) {
        m_tabButtons.addTabButton(name, button, std::move(onSelected));
    }
    void selectTabButton(const std::string& name) { m_tabButtons.selectTabButton(name); }
    void lightTabButton(const std::string& name) { m_tabButtons.lightTabButton(name); }
    std::string getCurSelectTab() const;  // empty if no tab is selected

protected:
    struct Permission {
        bool allowed = true;
        ErrorCode error;
    };
    virtual Permission canOpenTabNode(const std::string& /*name*/) { return {}; }
    // Creates a page. By default, this is the registered view with this path. Returns null if there is no such page
    // yet.
    virtual std::shared_ptr<Node> createTabNode(const std::string& name);
    virtual void onAddTabNode(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchIn(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchOut(Node&, const std::string& /*name*/) {}

    Node* m_tabNodeParent = nullptr;  // contains the pages; null: the layout or, without one, the view
    bool m_hidesNewTabs = false;      // new pages are invisible until they are opened

private:
    std::map<std::string, Node*> m_tabNodes;
    std::string m_currentTab;
    TerrTabGroupBehaviour m_tabButtons;
};
