/*
 * Sets up two shop panels, each of which hands its tab buttons to a StoreTabs page, and defines
 * the red dots for the main one. The page reports the opened store through `onOpen`; the main
 * panel uses this to switch the currency display, and the arena panel to show or hide its tips.
 * Tabs of the main panel come from one table, which also holds their required levels.
 */
#include "Store/StoreMainPanel.h"

#include <nlohmann/json.hpp>

#include "Item/Balance.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Store/StorePage.h"
#include "UI/HelpTips.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(StoreMainPanel, "Store.StoreMainPanel");
REGISTER_DIALOG(StoreArenaPanel, "Store.StoreArenaPanel");

namespace {

// The shop of each tab, and the lord's level that unlocks the tab.
constexpr std::pair<StoreType, int> kTabs[] = {{StoreType::kJianghun, 0},      {StoreType::kZhangong, 0},
                                               {StoreType::kJianghunBaoge, 0}, {StoreType::kRankBaoge, 0},
                                               {StoreType::kJifen, 38},        {StoreType::kMingWangBaoge, 20},
                                               {StoreType::kAnimalShop, 64},   {StoreType::kHeroEquipShop, 55}};

bool hasDot(StoreType store) { return StoreManager::instance().hasStoreRedDot(store); }
const RedDot soulDot({
    .node = "StoreMainPanel.jianghun",
    .events = {store_state_changed},
    .check = [] { return hasDot(StoreType::kJianghun); },
});
const RedDot meritDot({
    .node = "StoreMainPanel.zhangong",
    .events = {store_state_changed},
    .check = [] { return hasDot(StoreType::kZhangong); },
});
// Combines the conditions of the two dots above, so the entrance to the shops shows a dot if
// either tab has one.
const RedDot doorDot({
    .node = "sceneUI.panel_btns.shop",
    .events = {store_state_changed},
    .check = [] { return hasDot(StoreType::kJianghun) || hasDot(StoreType::kZhangong); },
});

}  // namespace

// Lets callers that open the dialog with JSON name the first shop as text.
void from_json(const nlohmann::json& json, StoreMainPanel::Args& args) {
    args.tabs = storeByName(json.value("tabs", ""));
}

void StoreMainPanel::initNode() {
    for (const char* dot : {"jianghun", "zhangong"}) need(dot).setLocalZOrder(2);  // above the tabs
    HelpTips::explainOnTap(need("help"), Serialize::text("zhangongstore"));
    std::vector<StoreTabs::Tab> tabs;
    for (const auto& [store, level] : kTabs) {
        // The row in kTabs determines the button: the first row gets `tep1`, so the table must
        // keep the order of the buttons in the layout.
        auto& button = need<TabButton>("tep" + std::to_string(tabs.size() + 1));
        // Reaching the level is enough: the tab for kJifen is locked at 37 and open at 38. The
        // level also goes into the tab, so StoreTabs knows the requirement.
        button.setLocked(GamePlayer::instance().getLevel() < level);
        tabs.push_back({store, &button, level});
    }
    // `first` is the shop that the caller asked for, and `other` is the default from Args.
    need("page").add(create<StoreTabs>(StoreTabs::Info{
        .tabs = std::move(tabs), .first = m_args.tabs, .other = Args().tabs, .onOpen = [this](StoreType store) {
            refreshPurses(store);
        }}));
}

// Runs for the store that `onOpen` reports. A shop whose currency is 0 has no purse to show, so
// the node is hidden and its content isn't updated.
void StoreMainPanel::refreshPurses(StoreType store) {
    const StoreKind& kind = kindOf(store);
    need("gold").setVisible(kind.showsGold);
    auto& currency = need<Purse>("currency");
    currency.setVisible(kind.currency > 0);
    if (kind.currency > 0) currency.show({kind.currency, 0});
}

void StoreArenaPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("arena_store_help_tips"));
    // The tips belong to the first tab alone, so they are hidden when kArenaBaoge opens.
    need("page").add(create<StoreTabs>(
        StoreTabs::Info{.tabs = {{StoreType::kArena, &need("tep1")}, {StoreType::kArenaBaoge, &need("tep2")}},
                        .first = StoreType::kArena,
                        .onOpen = [this](StoreType store) { need("tips").setVisible(store == StoreType::kArena); }}));
}
