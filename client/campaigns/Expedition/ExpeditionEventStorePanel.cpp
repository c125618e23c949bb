#include "Expedition/ExpeditionEventDialog.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// An item in the travelling merchant's shop.
class ExpeditionEventStoreItem : public NodeView {
public:
    explicit ExpeditionEventStoreItem(const ExpeditionEventId& event) : m_event(event) {
        fileName = "MenuScene/NodeUI/RuinsShopItem";
    }
    void setModel(const ExpeditionMerchant::Goods& goods);

private:
    void buy(const RemainsBusinessmanConfig& row) const;
    const ExpeditionEventId m_event;
};

void ExpeditionEventStoreItem::setModel(const ExpeditionMerchant::Goods& goods) {
    const RemainsBusinessmanConfig& row = *goods.row;
    need<ItemNode>("item").initItem(row.shop_item.first, row.shop_item.second);
    showItemName(need<Label>("name"), row.shop_item.first);
    need<Label>("num").setString(Serialize::format("Expedition_limit", goods.getLeft(), row.buy_limit));
    auto& price = need<Price>("price");
    price.show(row.cost_item);
    auto& button = need<Button>("buybutton");
    button.setVisible(goods.getLeft() > 0);
    price.setButton(button);
    button.onTap([this, &row] { buy(row); });
    need("purchased").setVisible(goods.getLeft() == 0);
}

void ExpeditionEventStoreItem::buy(const RemainsBusinessmanConfig& row) const {
    if (canPay({row.cost_item})) ExpeditionManager::instance().onBuyExpStoreItemRequest(m_event, row.position);
}

// The shop of the travelling merchant, with the bar for his favour (好感度).
class ExpeditionEventStorePanel : public ExpeditionEventDialog {
public:
    explicit ExpeditionEventStorePanel(const Args& event) : ExpeditionEventDialog(event) {
        fileName = "MenuScene/NodeUI/RuinsMysteryStore";
    }

protected:
    void initNode() override;
    void refresh() override;
};
REGISTER_DIALOG(ExpeditionEventStorePanel, "Expedition.ExpeditionEventStorePanel");

void ExpeditionEventStorePanel::initNode() {
    need("box").setVisible(false);
    HelpTips::explainOnTap(need("closed"), Serialize::text("Expedition_favourHelp"));
    need("box").onTap([this] {
        openDialog("Expedition.ExpeditionSuperAwardsPanel", {{"level", m_event.level}, {"index", m_event.index}});
    });
}

void ExpeditionEventStorePanel::refresh() {
    const auto* merchant = getContent<ExpeditionMerchant>();
    if (!merchant) return;
    const int max = ExpeditionMerchant::getMaxFavour();
    need<Label>("jindutiao.num").setString(std::to_string(merchant->favour) + "/" + std::to_string(max));
    need<ProgressBar>("jindutiao.jindu")
        .setPercent(100 * static_cast<float>(merchant->favour) / static_cast<float>(std::max(max, 1)));
    need("box").setVisible(merchant->isFavourFull());
    need("closed").setVisible(!merchant->isFavourFull());
    const bool hasPrize = std::ranges::any_of(RemainsSuperPrizeConfig::rows(), [merchant](const auto& prize) {
        return merchant->spent >= prize.yuanbao_cost && !merchant->takenPrizes.contains(prize.id);
    });
    refreshRedDot(need("box"), hasPrize);
    showRows<ExpeditionEventStoreItem>(need("ScrollView"), merchant->goods, m_event);
}
