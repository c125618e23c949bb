/*
 * Runs a shop with two tabs, of which only Peak can be refreshed for diamonds. Selecting a tab
 * calls open, which empties the list and sends the request for that shop; UpdateShopItem and
 * UpdateRefreshTimes then bring the goods and the number of refreshes used. A timer loads the Peak
 * goods again when the shop's day changes. Answers may arrive after the player has changed tabs,
 * so both update methods check the current tab.
 */
#include <algorithm>

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Store/PeakContestShopItemView.h"
#include "TabGroup.h"
#include "Util/ServerDate.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/contests/PeakContestTables.h"
#include "shared/items/StoreTables.h"

// The shop of the peak arena (巅峰商店). One tab has new goods every day. The other has goods for players who have ever
// reached a certain rank.
class PeakContestShopPanel : public Dialog, public PeakContestObserver {
public:
    PeakContestShopPanel() { fileName = "MenuScene/NodeUI/PeakContestShop"; }
    void UpdateShopItem(const std::vector<ContestSlot>& slots, PeakContestShopType type) override;
    void UpdateRefreshTimes(int used) override;

protected:
    void initNode() override;

private:
    void open(PeakContestShopType shop);
    void askRefresh();

    TabGroup<PeakContestShopType> m_tabs;
    int m_refreshTimes = 0;  // refreshes that the player has used since 22:00
};
REGISTER_DIALOG(PeakContestShopPanel, "PeakContest.PeakContestShopPanel");

// Returns the number of the shop's day, which begins at 22:00. The client waits one second longer, so that the server
// has certainly changed the goods.
static int64_t goodsDay() { return serverDay(serverTime() + 2 * 3600 - 1); }

void PeakContestShopPanel::initNode() {
    observe(PeakContestManager::instance());
    need("refresh").setVisible(false);
    need("refresh").onTap([this] { askRefresh(); });
    m_tabs.addTabNode(PeakContestShopType::Peak, need("tep1"));
    m_tabs.addTabNode(PeakContestShopType::Honor, need("tep2"));
    // Set before selectTab, so that the first selection already requests the goods.
    m_tabs.setOnCurrentTabChangedListener([this](PeakContestShopType shop) { open(shop); });
    m_tabs.selectTab(PeakContestShopType::Peak);
    // The lambda is mutable because it carries the last day it saw from one call to the next.
    const auto renew = [this, day = goodsDay()]() mutable {
        const int64_t today = goodsDay();
        // The new day is stored even while the Honor tab is selected. Nothing is lost by that,
        // because going back to Peak calls open, which requests the goods anyway.
        const bool isNew = std::exchange(day, today) != today;
        if (isNew && m_tabs.getCurrentTabKey() == PeakContestShopType::Peak) open(PeakContestShopType::Peak);
    };
    setTimer(1, renew, "renew", Timer::kForever);
}

void PeakContestShopPanel::open(PeakContestShopType shop) {
    const bool isPeak = shop == PeakContestShopType::Peak;
    need<Label>("tips").setString(Serialize::text(isPeak ? "PeakReward_shopDaily" : "PeakReward_shopFixed"));
    need("refresh").setVisible(false);  // hidden until the server has sent how many refreshes were used
    // The rows are created for one type of shop, and UpdateShopItem reuses them if their number
    // fits. Without clearing, rows of the other tab could be filled with these goods.
    need<ScrollView>("scrollView").clear();
    if (isPeak)
        PeakContestManager::instance().reqPeakShopData();
    else
        PeakContestManager::instance().reqHonorShopData();
}

void PeakContestShopPanel::UpdateShopItem(const std::vector<ContestSlot>& slots, PeakContestShopType type) {
    constexpr int kColumns = 2;
    if (m_tabs.getCurrentTabKey() != type) return;  // the player has already selected the other tab
    std::vector<ContestSlot> sorted = slots;
    // Peak goods are ordered by their slot, Honor goods by the need in their config. Slots without
    // a config count as 0 and come first, and goods with equal needs keep the order in which they
    // were sent.
    std::ranges::stable_sort(sorted, {}, [type](const ContestSlot& slot) {
        if (type == PeakContestShopType::Peak) return slot.trench;
        const auto goods = TopArenaFirstShopConfig::find(slot.trench);
        return goods ? goods->need : 0;
    });
    auto& list = need<ScrollView>("scrollView");
    // If the number of goods is unchanged, the rows stay and only get new data. Otherwise the list
    // is emptied and the loop below builds it again.
    if (list.getItems().size() != sorted.size()) list.clear();
    while (list.getItems().size() < sorted.size()) {
        const auto row = create<PeakContestShopItemView>(type);
        list.pushNode(row, row->getContentSize(), kColumns);
    }
    // The cast is valid because only this method adds items to the list, and all of them are
    // PeakContestShopItemView.
    for (size_t i = 0; i < sorted.size(); ++i)
        static_cast<PeakContestShopItemView&>(*list.getItems()[i]).setData(sorted[i]);
}

void PeakContestShopPanel::UpdateRefreshTimes(int used) {
    m_refreshTimes = used;
    // The table has one row for each refresh of a day. With 5 rows and 2 used, 3 are left; if more
    // were used than there are rows, the result stays at 0. The size is made an int first, so that
    // the subtraction can become negative and not wrap around.
    const int left = std::max(0, static_cast<int>(CommonShopRenovateConfig::rows().size()) - used);
    auto& button = need<Button>("refresh");
    button.setVisible(m_tabs.getCurrentTabKey() == PeakContestShopType::Peak);
    button.setString(Serialize::format("Store_refreshFree", left));
    button.setEnabledLook(left > 0);
}

void PeakContestShopPanel::askRefresh() {
    // The table is searched by the number of the next refresh: after 2 used ones, row 3 gives the
    // price. If there is no such row, the day's refreshes are used up and only a tip appears.
    const auto price = CommonShopRenovateConfig::find(m_refreshTimes + 1);
    if (!price) return g_scene->showTipByKey("PeakReward_noRefresh");
    const int64_t cost = price->cost;
    g_scene->openDialog<CostConfirmPanel>({
        .cost = cost,
        .desc = Serialize::text("PeakReward_askRefresh"),
        .notips = "PeakShopRefresh" + std::to_string(cost),
        .okHandler =
            [cost] {
                // The diamonds are checked when the player confirms, as his balance may have
                // changed while the question was open. The handler holds only the cost and does
                // not use this panel.
                if (GamePlayer::instance().checkDiamond(cost)) PeakContestManager::instance().reqUpdatePeakShopData();
            },
    });
}
