#include "Bag/DepotMainUI.h"

#include <algorithm>
#include <ranges>

#include "Bag/DepotItemView.h"
#include "Bag/DepotTabNodes.h"
#include "Hero/HeroManager.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "proto/Shop.pb.h"

REGISTER_DIALOG(DepotMainUI, "Bag.DepotMainUI");

namespace {

bool callForUse(const DepotManager::ItemList& items) {
    return std::ranges::any_of(items, [](const auto& item) { return callsForUse(*item); });
}
bool propsCallForUse() { return callForUse(DepotManager::instance().getPropsItemList()); }
bool spallsCallForUse() { return callForUse(DepotManager::instance().getSpallItemList()); }
// Red dots on the bag's button on the home screen, and on the bag's tabs for props and fragments.
const RedDot propsDot({.node = "DepotMainUI.tep1", .events = {bag_changed, add_hero}, .check = propsCallForUse});
const RedDot spallsDot({.node = "DepotMainUI.tep3", .events = {bag_changed, add_hero}, .check = spallsCallForUse});
const RedDot bagDot({
    .node = "sceneUI.panel_btns.prop",
    .events = {bag_changed, add_hero},
    .check = [] { return propsCallForUse() || spallsCallForUse(); },
});

}  // namespace

DepotMainUI::DepotMainUI(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/DepotProp"; }
DepotMainUI::~DepotMainUI() = default;

void DepotMainUI::initNode() {
    Node& pane = need("detail");
    m_tabs.push_back(std::make_unique<DepotBaseTabNode>(pane));
    m_tabs.push_back(std::make_unique<DepotEquipTabNode>(pane));
    m_tabs.push_back(std::make_unique<DepotSpallTabNode>(pane));
    m_tabs.push_back(std::make_unique<DepotRuneTabNode>(pane));
    const int count = static_cast<int>(m_tabs.size());
    for (int i = 1; i <= count; ++i) {
        const std::string name = "tep" + std::to_string(i);
        addTabButton(name, need(name), [this, i] { return onSwitchType(i), true; });
    }
    selectTabButton("tep" + std::to_string(std::clamp(m_args.tabs, 1, count)));
    observe(DepotManager::instance());
    observe(EquipManager::instance());
    observe(FabaoManager::instance());
    observe(PlanShopManager::instance());
}

void DepotMainUI::onSwitchType(int tab) {
    m_current = m_tabs[static_cast<size_t>(tab - 1)].get();
    need<ScrollView>("scrollView").scrollToTop();
    refresh();
    if (const int place = placeOfSelected(); place > 1) showItems().scrollTo(place);
}

RankPageListLayer& DepotMainUI::showItems() {
    const auto infoOf = [this](const auto& item) {
        return DepotItemView::Info{.item = item, .isSelected = item->getUid() == m_current->selected};
    };
    return showRows<DepotItemView>(need("scrollView"), m_items | std::views::transform(infoOf),
                                   [this](DepotItemView& view) { select(view.getItem()->getUid()); });
}

// Returns the place of the selected item in the list, from 1, or 0 if the list doesn't contain the item.
int DepotMainUI::placeOfSelected() const {
    const auto place = std::ranges::find(m_items, m_current->selected, [](const auto& item) { return item->getUid(); });
    return place == m_items.end() ? 0 : static_cast<int>(place - m_items.begin()) + 1;
}

void DepotMainUI::refresh() {
    m_items = m_current->getDepotItemList();
    const auto cells = showItems().getAllViews<DepotItemView>();
    // If no item in the list is selected, select the first item that is completely visible.
    if (placeOfSelected() == 0 && !m_items.empty()) {
        // The second click of a double click must not use the next item.
        if (m_current->selected != 0) Application::instance().input().clicks().renewButtons();
        const float top = need("scrollView").worldBox().getMaxY();
        const auto whole =
            std::ranges::find_if(cells, [top](const auto* cell) { return cell->worldBox().getMaxY() <= top; });
        m_current->selected = (whole == cells.end() ? m_items.front() : (*whole)->getItem())->getUid();
        if (whole != cells.end()) (*whole)->setSelected(true);
    }
    showSelected();
}

void DepotMainUI::select(int64_t uid) {
    m_current->selected = uid;
    showItems();
    showSelected();
}

// Describes the selected item. The item comes from the tab's list and not from the bag, where its uid may meanwhile
// belong to an item of another type.
void DepotMainUI::showSelected() {
    const int place = placeOfSelected();
    m_current->refreshInfoUI(place > 0 ? m_items[static_cast<size_t>(place - 1)] : nullptr);
}

void DepotMainUI::sellItem(const RewardList& proceeds) { g_scene->showReward(proceeds); }
void DepotMainUI::useItem(const RewardList& gains) {
    // Using a recharge card, for example, brings no items that could be shown as a reward.
    if (gains.empty()) g_scene->showTipByKey("depot_MainUI_used");
    g_scene->showReward(gains);
}
void DepotMainUI::synthesizeSpall(const RewardList& made) {
    g_scene->showTipByKey("depot_MainUI_1_c");
    g_scene->showReward(made);
    refresh();
}

void DepotMainUI::onUsePlan(const PlanUse& use) {
    if (!use.rewards.empty()) g_scene->showReward(use.rewards);
}
