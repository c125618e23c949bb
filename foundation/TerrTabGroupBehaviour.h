#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "platform/Node.h"

// Shows the child `light` of a chosen button and its child `normal` otherwise; either may be missing.
void setButtonSelected(Node& button, bool light);

// Makes a tab bar of the button nodes of a layout. A button may own a sub-group, which shows while the button is
// selected; a group with an inner height is a stack, in which the selected button's sub-group opens beneath it.
//
//   m_tabs.addTabButton("friends", need("friends"), [this] { return showFriends(); });
//   m_tabs.selectTabButton("friends");
class TerrTabGroupBehaviour {
public:
    // By position from 1, or by name.
    using Key = std::variant<int, std::string>;
    using OnSelected = std::function<bool()>;  // false refuses the choice

    // A whole group in one record. Its buttons are children of `pnode`: with the prefix "tep" they are called "tep1",
    // "tep2" ..., and with `use_pindice` those under the first of them "tep11", "tep12" ...
    struct Info {
        std::optional<float> inner_height;  // where the stack begins, at its top
        float height = 0;                   // of one button in the stack
        std::vector<std::string> names;
        int count = -1;  // how many of them there are now; the others are hidden
        // Asked at every choice, with the button's position and name and the position of the button above its group.
        std::function<bool(int index, const std::string& name, int pindice)> func;
        Node* pnode = nullptr;
        std::string use_regular_prefix;
        bool use_pindice = false;
        std::vector<Node*> nodes;  // the buttons, in place of a prefix
        bool use_name = false;     // keys are names, not positions
        std::optional<Key> default_key;
        bool select_default = false;  // at once; a sub-group's default is chosen with the button above it
        std::map<int, Info> subtabs;  // by the position of the button above
        bool isScale = true;
    };

    TerrTabGroupBehaviour();
    explicit TerrTabGroupBehaviour(const Info& info, int pindice = 0);
    ~TerrTabGroupBehaviour();
    TerrTabGroupBehaviour(const TerrTabGroupBehaviour&) = delete;
    TerrTabGroupBehaviour& operator=(const TerrTabGroupBehaviour&) = delete;
    void init(const Info& info, int pindice = 0);

    // A key keeps its first button.
    void addTabButton(const Key& key, Node& button, OnSelected onSelected = nullptr, bool isScale = true);
    const std::optional<Key>& getCurSelectTab() const { return m_selected; }
    void selectTabButton(const Key& key, bool force = false);
    void lightTabButton(const Key& key);         // without asking
    void forgetChoice() { m_selected.reset(); }  // the button that is lit can be chosen again
    // Gives the height below the last button.
    float layout(std::optional<float> height = {});
    TerrTabGroupBehaviour* createSubGroup(const Key& key, const Info& info, int pindice = 0);
    TerrTabGroupBehaviour* getSubGroup(const Key& key) const;
    void setVisible(bool visible);

private:
    struct Tabs;  // by key; every dialog has a tab bar, and few files need to know how one is kept
    std::unique_ptr<Tabs> m_tabs;
    std::optional<Key> m_selected;
    std::optional<float> m_innerHeight;
    float m_buttonHeight = 0;
};
