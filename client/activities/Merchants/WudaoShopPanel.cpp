/*
 * Lists skill books with their prices, discounts and remaining times, and lets the player buy them
 * or request new ones. The panel keeps no goods itself: refresh() reads the list and the time left
 * from the activity that getShop() finds. A row holds a copy of its offer, and a purchase passes a
 * balance check and a confirmation before the request goes out. The regular updates redraw the
 * rows and also notice when a limited offer ends, which leads to one request for new goods until
 * they arrive.
 */
#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "Bag/DepotManager.h"
#include "Bag/OwnedNote.h"
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Merchants/ActivityWuDaoShop.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Random.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

namespace {

// Looks the activity up on each call instead of keeping a pointer. The check in buy() relies on
// getting null when the shop is gone.
ActivityWuDaoShop* getShop() {
    return NewActivityManager::instance().getActivity<ActivityWuDaoShop>(NewActivityType::kWuDaoShop1);
}

class WuDaoShopItemView : public NodeView {
public:
    WuDaoShopItemView() { fileName = "MenuScene/NodeUI/WuDaoShopItem"; }
    void setModel(const WuDaoGoods& goods) {
        m_goods = goods;
        // The copy is stored even if the row isn't running, so that a later refreshNode() has the
        // offer to draw.
        if (isRunning()) refreshNode();
    }

protected:
    void initNode() override {
        need("buybutton").onTap([this] { buy(); });
        need<Price>("price").setButton(need<Button>("buybutton"));
    }
    void refreshNode() override;

private:
    void buy() const;
    WuDaoGoods m_goods;
};

void WuDaoShopItemView::refreshNode() {
    // A discount of 10 stands for the full price and hides the badge, while 8 shows it.
    constexpr int kFullPrice = 10;
    need<ItemNode>("item").initItem(m_goods.book);
    showItemName(need<Label>("name"), m_goods.book);
    need<Price>("price").show(m_goods.price);
    auto& discount = need<TextBadge>("discount");
    discount.setVisible(m_goods.discount < kFullPrice);
    discount.setString(Serialize::format("WuDaoShop_discount", m_goods.discount));
    const int64_t left = m_goods.getLeftTime();
    need("time").setVisible(left > 0);
    need("timeicon").setVisible(left > 0);
    need<Label>("time").setString(formatTime("M:S", left));
}

void WuDaoShopItemView::buy() const {
    if (!canPay({m_goods.price})) return;
    const auto& [id, count] = m_goods.price;
    // The handlers capture a copy of the offer instead of the row. If a refresh gives the row
    // another offer while the question is open, the player still buys the one that was tapped.
    const CostInfo question{.cost = count,
                            .okHandler = [goods = m_goods] { getShop()->onBuyShowItemRequest(goods); },
                            .desc = Serialize::format("WuDaoShop_buy", ItemUtil::getName(m_goods.book)),
                            .note = getOwnedWarning(m_goods.book),
                            .check = [] { return getShop() != nullptr; }};
    if (id == ItemId::kGold) GamePlayer::instance().costGold(question);
    if (id == ItemId::kDiamond) GamePlayer::instance().costDiamond(question);
}

}  // namespace

// The dialog of the martial-way shop (武道商店). It shows skill books with their current prices.
class WudaoShopPanel : public Dialog, public WuDaoShopObserver, public ActivityObserver {
public:
    WudaoShopPanel() { fileName = "MenuScene/NodeUI/WuDaoShop"; }

    void onRefreshActivityInfo() override;
    void onBuyShopItem(const WuDaoGoods&) override { say(); }
    void onUpdateActivity(int) override;
    void onActivityEnded(int) override;

protected:
    void initNode() override;

private:
    void refresh();
    void say();
    bool m_asks = false;  // new goods were requested because a limited offer has ended
};
REGISTER_DIALOG(WudaoShopPanel, "NewActivity.WudaoShopPanel");

void WudaoShopPanel::initNode() {
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("WuDaoShop_help"));
    need("refresh_btn").onTap([] {
        if (getShop()->getLeftTime() <= 0) g_scene->showTipByKey("WuDaoShop_days");
        getShop()->updateInfo();
    });
    // The bubble starts transparent, because say() only changes its opacity and never its
    // visibility.
    need("speek").setOpacity(0);
    need("tip2").runAction(repeatForever(sequence(scaleTo(2, 0.95f), scaleTo(2, 1))));
    observe(*getShop());
    observe(getShop()->shop());
    getShop()->updateInfo();
    refresh();
}

void WudaoShopPanel::refresh() {
    const int64_t left = getShop()->getLeftTime();
    need<Label>("tiptime").setString(formatTime("H:M:S", left));
    need<Button>("refresh_btn").setEnabledLook(left > 0);
    showRows<WuDaoShopItemView>(need("scrollview"), getShop()->getItemList());
}

// Clearing m_asks lets onUpdateActivity() send a request again when the next limited offer ends.
void WudaoShopPanel::onRefreshActivityInfo() {
    m_asks = false;
    refresh();
    g_scene->showTipByKey("WuDaoShop_refreshed");
}

// When a limited offer ends, requests the new goods. m_asks prevents further requests until the goods arrive.
void WudaoShopPanel::onUpdateActivity(int) {
    refresh();
    // An endTime of 0 means that the offer has no limit, so it never counts as over.
    const auto isOver = [](const WuDaoGoods& goods) { return goods.endTime > 0 && goods.getLeftTime() == 0; };
    if (m_asks || std::ranges::none_of(getShop()->getItemList(), isOver)) return;
    // Set before the request, so that a notification that arrives during the call can still clear
    // it.
    m_asks = true;
    getShop()->updateInfo();
}

void WudaoShopPanel::onActivityEnded(int) {
    g_scene->showTipByKey("WuDaoShop_over");
    close();
}

void WudaoShopPanel::say() {
    constexpr float kFade = 0.5f, kStay = 3;
    constexpr int kQuips = 3;
    Node& bubble = need("speek");
    need<Label>("speek.text").setString(Serialize::text("WuDaoShop_quip" + std::to_string(randomBetween(1, kQuips))));
    // A remark takes 0.5 + 3 + 0.5 = 4 seconds. Without the stop, a second purchase within that
    // time would leave the old sequence running, and its fade-out would hide the new text too
    // early.
    bubble.stopAllActions();
    bubble.runAction(sequence(fadeIn(kFade), delay(kStay), fadeOut(kFade)));
}
