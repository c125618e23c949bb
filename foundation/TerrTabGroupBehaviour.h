#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "platform/Node.h"

// Shows the child `light` of a selected button, and the child `normal` of any other. Either child can be missing.
void setButtonSelected(Node& button, bool light);

// Makes a tab bar from the button nodes of a layout. A button can have a sub-group of buttons, which is visible while
// the button is selected. If the group has an `inner_height`, its buttons form a column, and the sub-group of the
// selected button opens below this button.
//
//   m_tabs.addTabButton("friends", need("friends"), [this] { return showFriends(); });
//   m_tabs.selectTabButton("friends");
class TerrTabGroupBehaviour {
public:
    // The position of a button, from 1, or its name.
    using Key = std::variant<int, std::string>;
    using OnSelected = std::function<bool()>;  // returns false to prevent the selection

    // Describes a whole group. Its buttons are children of `pnode`. With the prefix "tep" their names are "tep1",
    // "tep2" ... With `use_pindice`, the names in the sub-group of the first button are "tep11", "tep12" ...
    struct Info {
        std::optional<float> inner_height;  // top of the column; not needed in a sub-group
        float height = 0;                   // of a button in the column
        std::vector<std::string> names;
        int count = -1;  // number of buttons to show, the others are hidden; -1: all
        // Called at each selection, with the position and name of the button and the position of the parent button.
        // Returns false to prevent the selection.
        std::function<bool(int index, const std::string& name, int pindice)> func;
        Node* pnode = nullptr;
        std::string use_regular_prefix;
        bool use_pindice = false;
        std::vector<Node*> nodes;  // the buttons, if they aren't found by prefix
        bool use_name = false;     // keys are names, not positions
        std::optional<Key> default_key;
        // Selects the default button immediately. The default button of a sub-group is selected together with its
        // parent.
        bool select_default = false;
        std::map<int, Info> subtabs;  // by the position of the parent button
        bool isScale = true;
    };

    TerrTabGroupBehaviour();
    explicit TerrTabGroupBehaviour(const Info& info, int pindice = 0);
    ~TerrTabGroupBehaviour();
    TerrTabGroupBehaviour(const TerrTabGroupBehaviour&) = delete;
    TerrTabGroupBehaviour& operator=(const TerrTabGroupBehaviour&) = delete;
    void init(const Info& info, int pindice = 0);

    // Does nothing if there is already a button with this key.
    void addTabButton(const Key& key, Node& button, OnSelected onSelected = nullptr, bool isScale = true);
    const std::optional<Key>& getCurSelectTab() const { return m_selected; }
    void selectTabButton(const Key& key, bool force = false);
    void lightTabButton(const Key& key);         // selects the button without calling its onSelected
    void forgetChoice() { m_selected.reset(); }  // the selected button can be tapped again
    // Arranges the column from this height down. Returns the height of its lower end.
    float layout(std::optional<float> height = {});
    TerrTabGroupBehaviour* createSubGroup(const Key& key, const Info& info, int pindice = 0);
    TerrTabGroupBehaviour* getSubGroup(const Key& key) const;
    void setVisible(bool visible);

private:
    struct Tabs;  // defined in the .cpp file to save compile time, because every dialog includes this header
    std::unique_ptr<Tabs> m_tabs;
    std::optional<Key> m_selected;
    std::optional<float> m_innerHeight;
    float m_buttonHeight = 0;
};
