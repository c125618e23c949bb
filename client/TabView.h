#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "ErrorCode.h"
#include "View.h"

inline constexpr Event<std::string> add_tab_node{"add_tab_node"};  // a tab page's module path
inline constexpr Event<std::string> open_tab_node{"open_tab_node"};

// Tab pages, made when they are first opened, and tab buttons that light up. Pages are named by their module path.
class TabView : public View {
public:
    Node* getTabNode(const std::string& name) const;
    Node& addTabNode(const std::string& name);
    // Null when canOpenTabNode() refuses; the player is then told why.
    Node* openTabNode(const std::string& name);

    // `onSelected` decides whether the button may be chosen; none accepts.
    void addTabButton(const std::string& name, Node& button, std::function<bool()> onSelected = nullptr);
    void selectTabButton(const std::string& name);
    void lightTabButton(const std::string& name);
    const std::string& getCurSelectTab() const { return m_currentButton; }

protected:
    struct Permission {
        bool allowed = true;
        ErrorCode error;
    };
    virtual Permission canOpenTabNode(const std::string& /*name*/) { return {}; }
    // Makes a page; by default the registered view of that path, without an argument.
    virtual std::shared_ptr<Node> createTabNode(const std::string& name);
    virtual void onAddTabNode(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchIn(Node&, const std::string& /*name*/) {}
    virtual void onTabNodeSwitchOut(Node&, const std::string& /*name*/) {}

    // Gives each button that has none its tap.
    void installTabButtons();

    Node* m_tabNodeParent = nullptr;  // where pages are put; else the layout, else the view
    bool m_hidesNewTabs = false;      // until they are opened

private:
    struct ButtonEntry {
        Node* node = nullptr;
        std::function<bool()> onSelected;
        bool installed = false;
    };
    std::map<std::string, Node*> m_tabNodes;
    std::map<std::string, ButtonEntry> m_buttons;
    std::string m_currentTab, m_currentButton;
};

// Shows the child `light` of a chosen button and its child `normal` otherwise; either may be missing.
void lightButton(Node& button, bool light);
