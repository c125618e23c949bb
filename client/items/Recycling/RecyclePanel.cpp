/*
 * Switches between the two groups and their tabs and creates the page for the current choice.
 * selectTab() is the single way to change m_group and m_sub, and createTabNode() reads them to
 * pick the class and the RecycleTab of the page.
 */
#include "Recycling/RecyclePanel.h"

#include "Recycling/RecycleBaseNode.h"
#include "Serialize.h"
#include "UI/HelpTips.h"

REGISTER_DIALOG(RecyclePanel, "Depot.RecyclePanel");

namespace {
// The order must match RecycleTab, because the position is cast to it. The first three tabs also
// exist for rebirth, which is why kReborns is a plain limit.
constexpr const char* kSubTabs[] = {"Hero", "Equip", "Fabao", "EquipSpall", "PrincipalEquip", "Mwen", "Tactics"};
constexpr int kSubTabCount = static_cast<int>(std::size(kSubTabs)), kReborns = 3;
}  // namespace

void RecyclePanel::initNode() {
    m_tabNodeParent = &need("page");
    need("help").onTap([this] {
        g_scene->openDialog<HelpTips>(
            {.text = Serialize::text("recycle_help_tips"), .node = m_page->need("action").weak_from_this()});
    });
    for (const int group : {kReborn, kSell})
        need("group" + std::to_string(group)).onTap([this, group] {
            // Tapping the open group keeps the current tab, while changing the group starts at the
            // first.
            if (group != m_group) selectTab(group, 1);
        });
    for (int sub = 1; sub <= kSubTabCount; ++sub)
        need("tab" + std::to_string(sub)).onTap([this, sub] { selectTab(m_group, sub); });
    selectTab(m_args.groupIndx == kSell ? kSell : kReborn, m_args.selectSubIndex);
}

void RecyclePanel::selectTab(int group, int sub) {
    const int count = group == kReborn ? kReborns : kSubTabCount;
    // Sub-tab 5 becomes 3 in the rebirth group.
    sub = std::clamp(sub, 1, count);
    // Both members start at 0, which is no valid choice, so the first call gets past this test.
    if (m_group == group && m_sub == sub) return;
    m_group = group;
    m_sub = sub;
    for (const int other : {kReborn, kSell}) setButtonSelected(need("group" + std::to_string(other)), other == group);
    for (int other = 1; other <= kSubTabCount; ++other) {
        Node& tab = need("tab" + std::to_string(other));
        tab.setVisible(other <= count);
        setButtonSelected(tab, other == sub);
    }
    // The group is part of the name, so "Equip1" and "Equip2" are different pages.
    m_page = openTabNode(kSubTabs[sub - 1] + std::to_string(group));
}

std::shared_ptr<Node> RecyclePanel::createTabNode(const std::string&) {
    const auto tab = static_cast<RecycleTab>(m_sub);
    if (m_group == kReborn) return create<RecycleOneNode>(tab);
    return create<RecycleMultiNode>(tab, [this] { close(); });
}

void RecyclePanel::onAddTabNode(Node& node, const std::string& name) { node.setName(name); }

// Leaving a page empties its slots. The cast holds because createTabNode() makes only subclasses
// of RecycleBaseNode.
void RecyclePanel::onTabNodeSwitchOut(Node& node, const std::string&) { static_cast<RecycleBaseNode&>(node).refresh(); }
