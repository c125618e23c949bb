/*
 * Shows the goods of a merchant who stays for a limited time, with the purchases left, the price
 * of new goods and a countdown. initNode() finds the running activity, keeps its id and subscribes
 * to it and to the activity manager. After that, shop() looks the model up by this id on each use,
 * so a shop that has gone appears as null instead of a dangling pointer. A change of the activity
 * redraws the goods through refresh(), while onUpdateActivity() only rewrites the countdown.
 * Purchases and new goods go out as requests, and the cards change when the model reports back.
 */
#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Dialog.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Merchants/ActivityShop.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/ServerDate.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

// The dialog of the western merchant (西域游商). It closes when the merchant leaves.
class WestShopPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    WestShopPanel() { fileName = "MenuScene/NodeUI/XiYuShangDian"; }

    void onActivityChanged(int activityId) override {
        if (activityId == m_shopId) refresh();
    }
    void onUpdateActivity(int) override { refreshTime(); }
    void onActivityEnded(int) override {
        g_scene->showTipByKey("WestShop_over");
        close();
    }

protected:
    void initNode() override;

private:
    ActivityWestShop* shop() const { return NewActivityManager::instance().getActivity<ActivityWestShop>(m_shopId); }
    void refresh();
    void refreshTime();
    void askRefresh();

    int m_shopId = 0;
    // Filled by refresh() on first use and then kept, so that later refreshes give new goods to
    // the existing cards.
    std::map<int, std::shared_ptr<TerrAltarItemView>> m_cards;  // by the place in the shop
};
REGISTER_DIALOG(WestShopPanel, "NewActivity.WestShopPanel");

void WestShopPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("westshop_help_tips"));
    need("shuaxin_button").onTap([this] { askRefresh(); });
    auto* current = ActivityWestShop::getCurrent();
    const bool isHere = current && current->isUpdating();
    need("none").setVisible(!isHere);
    for (const char* part : {"free", "shuaxin_button", "carpet"}) need(part).setVisible(isHere);
    // Returns before observe(), so the empty dialog doesn't subscribe to anything, and m_shopId
    // stays 0.
    if (!isHere) return;
    m_shopId = current->getId();
    observe(*current);
    observe(ActivityManager::instance());
    current->updateInfo();
    refresh();
    refreshTime();
}

void WestShopPanel::refresh() {
    const ActivityWestShop* model = shop();
    if (!model) return;
    for (const int place : model->getPlaces()) {
        Node* holder = find("item" + std::to_string(place));
        // Skips a place without a node in the layout before m_cards[place] would add an empty
        // entry for it.
        if (!holder) continue;
        auto& card = m_cards[place];
        if (!card) {
            card = create<TerrAltarItemView>("MenuScene/NodeUI/FamilyShopItem");
            card->setBuyHandler([this, place] {
                if (shop()) shop()->requestBuy(place);
            });
            holder->addChild(card);
            card->setPlacement({});
        }
        card->setGoods(model->getGoods(place));
    }
    need<Label>("free.number").setString(std::to_string(model->getLeftTotalBuyTime()));
    showPrice(need<Button>("shuaxin_button"), {ItemId::kDiamond, model->getRefreshCost()});
    need<Button>("shuaxin_button").setEnabledLook(model->canBuy());
}

void WestShopPanel::refreshTime() {
    if (!shop()) return;
    const int64_t left = shop()->getLeftTime();
    // The largest unit follows the time left: 3600 seconds still show hours, 3599 only minutes and
    // seconds.
    const char* format = left >= kDaySeconds ? "D日H时M分S秒" : left >= 3600 ? "H时M分S秒" : "M分S秒";
    need<Label>("free.shoptips").setRichText(Serialize::format("WestShop_leaves", formatDTime(format, left)));
}

void WestShopPanel::askRefresh() {
    constexpr int kHighest = 3;  // the player is warned before he loses goods of a higher quality
    const ActivityWestShop* model = shop();
    if (!model) return;
    if (!model->canBuy()) return g_scene->showTipByKey("WestShop_refreshNone");
    // Locked and sold-out goods don't count as a loss. An unlocked item of quality 4 brings the
    // warning, one of quality 3 doesn't.
    const bool losesBest = std::ranges::any_of(model->getPlaces(), [model](int place) {
        const ShopGoods goods = model->getGoods(place);
        return !goods.isLocked() && !goods.isSoldOut() && ItemUtil::getQuality(goods.item.id) > kHighest;
    });
    openDialog<CostConfirmPanel>({.cost = model->getRefreshCost(),
                                  .desc = Serialize::text("WestShop_refreshAsk"),
                                  .note = losesBest ? Serialize::text("WestShop_refreshNote") : "",
                                  .okHandler = [this] { shop()->onRefreshWestShopRequest(); },
                                  .check = [this] { return shop() != nullptr; }});
}
