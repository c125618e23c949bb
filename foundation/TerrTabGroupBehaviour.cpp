/*
 * Runs groups of tab buttons in which one is lit, with optional subgroups below a tab. A tap or a
 * call leads to selectTabButton(), which asks the tab's function, lights the button if this
 * agrees, and then arranges the column again. Each subgroup is another object of the same class,
 * owned by its parent group, so selection, visibility and layout pass down from parent to child.
 */
#include "TerrTabGroupBehaviour.h"

#include <algorithm>

#include "Util/FindIn.h"
#include "platform/ScrollView.h"

void setButtonSelected(Node& button, bool light) {
    if (Node* child = button.getChildByName("light")) child->setVisible(light);
    if (Node* child = button.getChildByName("normal")) child->setVisible(!light);
}

// If the tab is in a vertical list, scrolls just far enough to show the tab outside the faded edges.
static void bringIntoView(const Node& tab) {
    constexpr float kFade = 36, kTime = 0.2f;
    Node* inner = tab.getParent();
    auto* list = inner ? dynamic_cast<ScrollView*>(inner->getParent()) : nullptr;
    // The height of the content that doesn't fit into the list. If it isn't positive, there is
    // nothing to scroll.
    const float hidden = list ? list->getInnerSize().height - list->getContentSize().height : 0;
    if (hidden <= 0 || list->getDirection() != ScrollView::Direction::Vertical) return;
    const Rect box = tab.getBoundingBox();
    // Both values are distances from the top of the content: `top` to the tab's upper edge, `now`
    // to the upper edge of the visible part.
    const float top = list->getInnerSize().height - box.getMaxY(), now = hidden + list->getInnerPosition().y;
    // The tab is clear of both fades while the offset lies between `min` and `max`. For example,
    // with a content height of 1000, a list height of 400 and a tab of height 80 at `top` 700, the
    // range is 416 to 664. From offset 0 the list scrolls to 416, and from 500 it stays.
    const float min = top + box.height + kFade - list->getContentSize().height, max = top - kFade;
    const float wanted = std::max(min, std::min(now, max));
    if (wanted != now) list->scrollToPercent(100 * wanted / hidden, kTime);
}

struct TerrTabGroupBehaviour::Tabs {
    struct Button {
        Node* node = nullptr;
        OnSelected onSelected;
    };
    std::map<Key, Button> buttons;
    std::map<Key, std::unique_ptr<TerrTabGroupBehaviour>> subGroups;
};

TerrTabGroupBehaviour::TerrTabGroupBehaviour() : m_tabs(std::make_unique<Tabs>()) {}
TerrTabGroupBehaviour::TerrTabGroupBehaviour(const Info& info, int pindice) : TerrTabGroupBehaviour() {
    init(info, pindice);
}
// Defined here because the unique_ptr can delete Tabs only where the struct is complete.
TerrTabGroupBehaviour::~TerrTabGroupBehaviour() = default;

void TerrTabGroupBehaviour::init(const Info& info, int pindice) {
    m_innerHeight = info.inner_height;
    m_buttonHeight = info.height;
    const int names = static_cast<int>(info.names.size()), count = info.count < 0 ? names : std::min(info.count, names);
    const std::string prefix = info.use_regular_prefix + (info.use_pindice ? std::to_string(pindice) : "");
    // With 5 names and a count of 3, this hides the nodes 4 and 5 of the layout.
    for (int i = count + 1; info.pnode && i <= names; ++i) {
        if (Node* unused = info.pnode->find(prefix + std::to_string(i))) unused->setVisible(false);
    }
    for (int i = 1; i <= count; ++i) {
        const size_t place = static_cast<size_t>(i - 1);
        Node& node = info.nodes.empty() ? info.pnode->need(prefix + std::to_string(i)) : *info.nodes.at(place);
        node.setVisible(true);
        const std::string& name = info.names[place];
        const Key key = info.use_name ? Key(name) : Key(i);
        const auto sub = info.subtabs.find(i);
        const auto subDefault = sub == info.subtabs.end() ? std::nullopt : sub->second.default_key;
        addTabButton(
            key, node,
            [this, key, subDefault, func = info.func, i, name, pindice] {
                // Forced, because the subgroup may still have this key selected from last time and
                // would otherwise skip its function.
                if (subDefault) getSubGroup(key)->selectTabButton(*subDefault, true);
                return !func || func(i, name, pindice);
            },
            info.isScale);
        if (sub != info.subtabs.end()) createSubGroup(key, sub->second, i);
    }
    // Must follow the loop: selecting a tab can use its subgroup, which the loop creates.
    if (info.select_default && info.default_key) selectTabButton(*info.default_key);
}

void TerrTabGroupBehaviour::addTabButton(const Key& key, Node& button, OnSelected onSelected, bool isScale) {
    // The first button with a key wins. A button that already handles touches keeps its own
    // handler, but is still registered and can be selected by code.
    if (!m_tabs->buttons.try_emplace(key, Tabs::Button{&button, std::move(onSelected)}).second || button.hasTouch())
        return;
    button.setTouch({.onEnded = [this, key](const Touch&) { selectTabButton(key); }, .isScale = isScale});
}

void TerrTabGroupBehaviour::selectTabButton(const Key& key, bool force) {
    const auto button = m_tabs->buttons.find(key);
    if (button == m_tabs->buttons.end() || (m_selected == key && !force)) return;
    const OnSelected onSelected = button->second.onSelected;
    // m_selected changes only after the function agrees, so during the call it still holds the
    // previous key.
    if (!onSelected || onSelected()) lightTabButton(key);
    layout();
}

void TerrTabGroupBehaviour::lightTabButton(const Key& key) {
    m_selected = key;
    for (const auto& [other, button] : m_tabs->buttons) {
        setButtonSelected(*button.node, other == key);
        if (other == key) bringIntoView(*button.node);
    }
    for (const auto& [other, group] : m_tabs->subGroups) group->setVisible(other == key);
}

// Stacks the buttons downwards from `height` and returns the lowest position used. With a height
// of 300 and buttons of 60, button 1 is at 240. If it is selected and has a subgroup with two
// buttons of 40, these start from 228 and land at 188 and 148, and button 2 follows at 88. It
// finds buttons by the numbers 1, 2 and so on, so a group with names as keys isn't moved.
float TerrTabGroupBehaviour::layout(std::optional<float> height) {
    constexpr float kGapToSubGroup = 12;
    if (!height) height = m_innerHeight;
    if (!height) return 0;
    float y = *height;
    for (int i = 1;; ++i) {
        const auto button = m_tabs->buttons.find(i);
        if (button == m_tabs->buttons.end()) return y;
        y -= m_buttonHeight;
        button->second.node->setPositionY(y);
        TerrTabGroupBehaviour* group = m_selected == Key(i) ? getSubGroup(i) : nullptr;
        if (group) y = group->layout(y - kGapToSubGroup);
    }
}

TerrTabGroupBehaviour* TerrTabGroupBehaviour::createSubGroup(const Key& key, const Info& info, int pindice) {
    if (!m_tabs->buttons.contains(key)) return nullptr;
    auto& group = m_tabs->subGroups[key];
    // An existing subgroup is returned unchanged, and the new `info` is ignored.
    if (!group) group = std::make_unique<TerrTabGroupBehaviour>(info, pindice);
    return group.get();
}

TerrTabGroupBehaviour* TerrTabGroupBehaviour::getSubGroup(const Key& key) const {
    return findIn(m_tabs->subGroups, key);
}

void TerrTabGroupBehaviour::setVisible(bool visible) {
    for (const auto& [key, button] : m_tabs->buttons) button.node->setVisible(visible);
}
