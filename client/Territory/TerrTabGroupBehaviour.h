#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "platform/Node.h"

// Makes a tab bar of the button nodes of a layout. A button may own a sub-group, which shows while the button is
// selected; a group with an inner height is a stack, in which the selected button's sub-group opens beneath it.
//
//   m_tabs.addTabButton("friends", need("friends"), [this](auto*) { showFriends(); return true; });
//   m_tabs.selectTabButton("friends");
class TerrTabGroupBehaviour {
public:
    // By position from 1, or by name.
    using Key = std::variant<int, std::string>;
    // Decides whether the button may be selected; gets its sub-group, if it has one.
    using OnSelected = std::function<bool(TerrTabGroupBehaviour* subGroup)>;

    // A whole group in one record, its buttons found by name: "tep1", "tep2" ... under `pnode`.
    struct Info {
        std::optional<float> inner_height;  // where the stack begins, at its top
        float height = 0;                   // of one button in the stack
        std::vector<std::string> names;
        int count = -1;  // how many of them there are now; the others are hidden
        std::function<bool(int index, const std::string& name, int parentIndex)> func;
        Node* pnode = nullptr;
        std::string prefix;            // of the buttons' names
        bool usesParentIndex = false;  // "tep13": the third button under the first
        int parentIndex = 0;
        std::vector<Node*> nodes;  // in place of names
        bool use_name = false;     // keys are names, not positions
        std::optional<Key> defaultKey;
        bool select_default = false;
        std::map<int, Info> subtabs;
        bool isScale = true;
    };

    TerrTabGroupBehaviour() = default;
    explicit TerrTabGroupBehaviour(const Info& info) { init(info); }
    TerrTabGroupBehaviour(const TerrTabGroupBehaviour&) = delete;
    TerrTabGroupBehaviour& operator=(const TerrTabGroupBehaviour&) = delete;
    void init(const Info& info);

    // A key keeps its first button.
    void addTabButton(const Key& key, Node& button, OnSelected onSelected = nullptr, bool isScale = true);
    const std::optional<Key>& getCurSelectTab() const { return m_selected; }
    void selectTabButton(const Key& key, bool force = false);
    void lightTabButton(const Key& key);  // without asking
    // Gives the height below the last button.
    float layout(std::optional<float> height = {});
    TerrTabGroupBehaviour* createSubGroup(const Key& key, const Info& info);
    TerrTabGroupBehaviour* getSubGroup(const Key& key) const;
    void setVisible(bool visible);

private:
    struct Button {
        Node* node = nullptr;
        OnSelected onSelected;
    };
    std::map<Key, Button> m_buttons;
    std::map<Key, std::unique_ptr<TerrTabGroupBehaviour>> m_subGroups;
    std::optional<Key> m_selected;
    std::optional<float> m_innerHeight;
    float m_buttonHeight = 0;
};
