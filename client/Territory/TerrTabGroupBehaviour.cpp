/*
 * Keeps buttons under keys, selects one at a time and stacks them with their nested groups. A tap
 * or the default key goes to selectTabButton, which asks the button's callback, lets
 * lightTabButton light it and show its sub-group, and then lays out the stack. A sub-group hangs
 * on the key of a button that was added before it.
 */
#include "Territory/TerrTabGroupBehaviour.h"

#include "TabView.h"

void TerrTabGroupBehaviour::init(const Info& info) {
    m_innerHeight = info.inner_height;
    m_buttonHeight = info.height;
    // A negative count means all names. Nodes past the count get no button, so setVisible(true)
    // doesn't bring them back.
    const int count = info.count < 0 ? static_cast<int>(info.names.size()) : info.count;
    for (int i = 1; i <= static_cast<int>(info.names.size()); ++i) {
        const size_t place = static_cast<size_t>(i - 1);
        const std::string parent = info.usesParentIndex ? std::to_string(info.parentIndex) : "";
        Node* node = place < info.nodes.size() ? info.nodes[place]
                     : info.pnode              ? info.pnode->find(info.prefix + parent + std::to_string(i))
                                               : nullptr;
        if (!node) continue;
        node->setVisible(i <= count);
        if (i > count) continue;

        const std::string& name = info.names[place];
        const Key key = info.use_name ? Key(name) : Key(i);
        const auto subtabs = info.subtabs.find(i);
        const auto choose = [func = info.func, i, name, parentIndex = info.parentIndex] {
            return !func || func(i, name, parentIndex);
        };
        if (subtabs == info.subtabs.end()) {
            addTabButton(
                key, *node, [choose](TerrTabGroupBehaviour*) { return choose(); }, info.isScale);
            continue;
        }
        Info sub = subtabs->second;
        // Prefix "tep", parent 1 and position 3 give the name "tep13".
        if (sub.usesParentIndex) sub.parentIndex = i;
        addTabButton(
            key, *node,
            [choose, first = sub.defaultKey](TerrTabGroupBehaviour* group) {
                // Forced, because the sub-group may still have this key selected, and its callback
                // would then be skipped.
                if (group && first) group->selectTabButton(*first, true);
                return choose();
            },
            info.isScale);
        createSubGroup(key, sub);
    }
    if (info.select_default && info.defaultKey) selectTabButton(*info.defaultKey);
}

void TerrTabGroupBehaviour::addTabButton(const Key& key, Node& button, OnSelected onSelected, bool isScale) {
    if (!m_buttons.try_emplace(key, Button{&button, std::move(onSelected)}).second || button.hasTouch()) return;
    button.setTouch({.onEnded = [this, key](const Touch&) { selectTabButton(key); }, .isScale = isScale});
}

void TerrTabGroupBehaviour::selectTabButton(const Key& key, bool force) {
    const auto button = m_buttons.find(key);
    if (button == m_buttons.end() || (m_selected == key && !force)) return;
    const OnSelected onSelected = button->second.onSelected;
    // No callback means yes. After a refusal the old selection stays lit, but the layout still
    // runs.
    if (!onSelected || onSelected(getSubGroup(key))) lightTabButton(key);
    layout();
}

void TerrTabGroupBehaviour::lightTabButton(const Key& key) {
    m_selected = key;
    for (const auto& [other, button] : m_buttons) lightButton(*button.node, other == key);
    for (const auto& [other, group] : m_subGroups) group->setVisible(other == key);
}

float TerrTabGroupBehaviour::layout(std::optional<float> height) {
    constexpr float kGapToSubGroup = 12;
    if (!height) height = m_innerHeight;
    if (!height) return 0;
    float y = *height;
    // Only keys 1, 2, 3 ... are placed, up to the first gap; named buttons stay where they are.
    // With height 300 and buttons of 50, button 1 lands at 250. If it is selected and has two
    // sub-buttons of 30, these start from 238 and land at 208 and 178, and button 2 follows at
    // 128.
    for (int i = 1;; ++i) {
        const auto button = m_buttons.find(i);
        if (button == m_buttons.end()) return y;
        y -= m_buttonHeight;
        button->second.node->setPositionY(y);
        TerrTabGroupBehaviour* group = m_selected == Key(i) ? getSubGroup(i) : nullptr;
        if (group) y = group->layout(y - kGapToSubGroup);
    }
}

TerrTabGroupBehaviour* TerrTabGroupBehaviour::createSubGroup(const Key& key, const Info& info) {
    if (!m_buttons.contains(key)) return nullptr;
    // An existing sub-group is kept, and `info` is then ignored.
    auto& group = m_subGroups[key];
    if (!group) group = std::make_unique<TerrTabGroupBehaviour>(info);
    return group.get();
}

TerrTabGroupBehaviour* TerrTabGroupBehaviour::getSubGroup(const Key& key) const {
    const auto group = m_subGroups.find(key);
    return group == m_subGroups.end() ? nullptr : group->second.get();
}

void TerrTabGroupBehaviour::setVisible(bool visible) {
    for (const auto& [key, button] : m_buttons) button.node->setVisible(visible);
}
