/*
 * Shows the stratagems in a scrolling list, with the shared cooldown and a button that clears it
 * for diamonds. A tap on a cell sends a study request and changes nothing locally; the display
 * follows when PlanShopManager or DepotManager notifies the dialog. Both kinds of notification end
 * in refreshRows(), because the cells depend on the cooldown as well as on the bag.
 */
#include "Stratagems/PlanShopPanel.h"

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Nobility/NobilityManager.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/OnTop.h"
#include "Util/TimeText.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(PlanShopPanel, "PlanShop.PlanShopPanel");

// ---------------------------------------------------------------- a stratagem

void PlanShopItemView::initNode() {
    // The lock is tested before the cooldown, so a locked stratagem names the nobility it needs
    // even while studies are cooling.
    need("button").onTap([this] {
        if (!NobilityManager::instance().checkPlanUnlock(m_plan))
            g_scene->showTips(Serialize::format("PlanShop_titleLacks", NobilityManager::getLockedNobilityName(m_plan)));
        else if (PlanShopManager::instance().canStudy())
            PlanShopManager::instance().onStudyPlanRequest(m_plan);
        else
            g_scene->showTipByKey("PlanShop_cooling");
    });
    const auto row = PlanShopConfig::find(static_cast<int>(m_plan));
    if (!row) return;
    need<ItemNode>("item").initItem(row->itemId);
    showItemName(need<Label>("name"), row->itemId);
    need<Label>("time").setString(formatTime("H:M:S", row->time));
}

void PlanShopItemView::refresh() {
    const bool isUnlocked = NobilityManager::instance().checkPlanUnlock(m_plan);
    need<Label>("number").setString(Serialize::format("PlanShop_owned", PlanShopUtil::getPlanNumInDepot(m_plan)));
    need<Button>("button").setEnabledLook(isUnlocked && PlanShopManager::instance().canStudy());
    need("dark").setVisible(!isUnlocked);
}

// ---------------------------------------------------------------- the dialog

void PlanShopPanel::initNode() {
    constexpr int kColumns = 3;
    auto& list = need<ScrollView>("scrollView");
    // The ids run from 1 to kPlanTypes and are cast straight to JiCeType, so its values must have
    // no gaps.
    for (int plan = 1; plan <= kPlanTypes; ++plan) {
        const auto row = create<PlanShopItemView>(static_cast<JiCeType>(plan));
        list.pushNode(row, row->getContentSize(), kColumns);
    }
    need("clear_btn").onTap([this] { clearCooldown(); });
    // The cells must exist by now, since updateTime() refreshes them too. The request comes last,
    // after the dialog has started to observe, and sends nothing if the cooldown is already known.
    updateTime();
    observe(PlanShopManager::instance());
    observe(DepotManager::instance());
    PlanShopManager::instance().onGetPlanShopRequest();
}

void PlanShopPanel::updateTime() {
    const PlanShopManager& studies = PlanShopManager::instance();
    const int64_t left = studies.getLeftTime().value_or(0);
    auto& time = need<Label>("cost_time");
    time.setString(formatTime("H:M:S", left));
    time.setColorId(studies.canStudy() ? "cinnabar1" : "cinnabar2");
    need<Button>("clear_btn").setEnabledLook(left > 0);
    refreshRows();
}

void PlanShopPanel::refreshRows() {
    // The cast holds because initNode() puts nothing but PlanShopItemView into this list.
    for (const auto& row : need<ScrollView>("scrollView").getItems()) static_cast<PlanShopItemView&>(*row).refresh();
}

void PlanShopPanel::itemUpdate(const RewardList& gains) {
    refreshRows();
    // Gains are shown only while no other dialog covers this one; the counts are refreshed either
    // way.
    if (!gains.empty() && isOnTop(*this)) g_scene->showReward(gains);
}

void PlanShopPanel::clearCooldown() {
    const auto left = [] { return PlanShopManager::instance().getLeftTime().value_or(0); };
    if (left() == 0) return g_scene->showTipByKey("PlanShop_cool");
    // The price is fixed on opening: 601 seconds give (601 + 599) / 600 = 2 steps, so 200
    // diamonds. `check` reads the time anew, because the cooldown can end while the question is
    // open.
    g_scene->openDialog<CostConfirmPanel>({.cost = PlanShopManager::instance().getCostForClearCD(),
                                           .desc = Serialize::text("PlanShop_clearCooldown"),
                                           .okHandler = [] { PlanShopManager::instance().onClearCDRequest(); },
                                           .check = [left] { return left() > 0; }});
}
