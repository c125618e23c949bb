/*
 * Shows the goods of the shop in two columns and sends purchases to StoreManager. Opening the
 * panel requests the slots, and each reply reaches onRefreshCompetionStore(), which fills the
 * rows. A row finds its goods by the slot's config_id, but buys by the slot's trench.
 */
#include "Tournament/CompetitionShopPanel.h"

#include <algorithm>

#include "Serialize.h"
#include "Store/BuyGoods.h"
#include "UI/HelpTips.h"
#include "UI/OnTop.h"
#include "platform/ScrollView.h"
#include "shared/items/StoreTables.h"

REGISTER_DIALOG(CompetitionShopPanel, "Store.CompetitionShopPanel");

Found<ContestGoods> CompetitionShopItemView::findGoods() const { return CompetitionShopConfig::find(m_slot.config_id); }

void CompetitionShopItemView::buy(const ContestGoods& goods) {
    // The slot number is copied now, so the purchase still concerns this slot if the row gets
    // other data in the meantime.
    buyGoods(goods.item_id, {goods.price_id, goods.price_num},
             [slot = m_slot.trench] { StoreManager::instance().onBuyJinLianJifenStoreItemRequest(slot); });
}

void CompetitionShopPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("Store_competitionHelp"));
    observe(StoreManager::instance());
    observe(DepotManager::instance());
    StoreManager::instance().onGetJinLianJifenStoreInfoRequest();
}

void CompetitionShopPanel::onRefreshCompetionStore(const std::vector<ContestSlot>& slots) {
    constexpr int kColumns = 2;
    // The slots are copied because the parameter can't be sorted in place.
    std::vector<ContestSlot> sorted = slots;
    std::ranges::sort(sorted, {}, &ContestSlot::trench);
    auto& list = need<ScrollView>("scrollView");
    while (list.getItems().size() > sorted.size()) list.removeNode(*list.getItems().back());
    // Existing rows are used again, and only the difference is added or removed. With four rows
    // and six slots, two rows are created.
    while (list.getItems().size() < sorted.size()) {
        const auto row = create<CompetitionShopItemView>();
        list.pushNode(row, row->getContentSize(), kColumns);
    }
    for (size_t i = 0; i < sorted.size(); ++i)
        static_cast<CompetitionShopItemView&>(*list.getItems()[i]).setData(sorted[i]);
}

void CompetitionShopPanel::itemUpdate(const RewardList& gains) {
    // Gains that arrive while something else covers the shop are not announced here.
    if (!gains.empty() && isOnTop(*this)) g_scene->showReward(gains);
}
