/*
 * Dialogs in which the player picks a number of units and sells, uses or combines them. The base
 * class fills the shared nodes, starts the selector with the limit from getLimit and passes the
 * chosen count to the derived confirm, which leads to a request through DepotManager or, for a
 * stratagem, to PlanItemModel. A dialog keeps the item's uid and looks the item up at each step.
 * Derived initNode methods call the base version first, then add or replace texts.
 */
#include "Bag/ItemCountDialogs.h"

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Recharge/SystemManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ItemSellUI, "Bag.ItemSellUI");
REGISTER_DIALOG(ItemUseUI, "Bag.ItemUseUI");
REGISTER_DIALOG(ItemSynthesizeUI, "Bag.ItemSynthesizeUI");

ItemCountUI::ItemCountUI(Args args, const char* layout) : m_args(args) {
    fileName = layout;
    isQuickExit = true;
}

void ItemCountUI::initNode() {
    const auto item = getItem();
    // This return ends just the base method, so derived versions must test the item again.
    if (!item) return;
    item->showIn(need<ItemNode>("item"));
    auto& name = need<Label>("name");
    name.setString(item->getName());
    name.setColorId("Q" + std::to_string(item->getQuality()));
    need<Label>("count").setString(std::to_string(item->getCount()));
    selector().start(getLimit(*item), [this](int64_t count) { onCount(count); });
    need("confirm").onTap([this] {
        // The item can leave the bag while the dialog is open. Then nothing is sent, but the
        // dialog still closes.
        if (const auto held = getItem()) confirm(*held, selector().getCount());
        close();
    });
}

// ---------------------------------------------------------------- selling

void ItemSellUI::initNode() {
    ItemCountUI::initNode();
    const auto item = getItem();
    if (!item) return;
    showItemIcon(need<Sprite>("icon"), item->getPriceMoneyType());
    need("hint").setVisible(item->canReborn());
}

void ItemSellUI::onCount(int64_t count) {
    // The count is 64-bit, so the product is too: a price of 50000 times 100000 units gives
    // 5000000000, which wouldn't fit in 32 bits.
    if (const auto item = getItem()) need<Label>("price").setString(std::to_string(item->getPrice() * count));
}

void ItemSellUI::confirm(BaseItemModel& item, int64_t count) {
    DepotManager::instance().sellItem(item.getUid(), count);
}

// ---------------------------------------------------------------- using

void ItemUseUI::initNode() {
    ItemCountUI::initNode();
    const auto item = getItem();
    if (!item) return;
    const bool isRecharge = item->checkCommonType(ItemCommonType::kChongZhiKa);
    std::string info = Label::escape(item->getComment());
    // If the player has a rebate, a recharge card uses it. The text names the rebate, so that he can keep it for a
    // larger recharge.
    if (const auto rebate = SystemManager::instance().getCurDiamondBuyReward(); isRecharge && rebate.isReady())
        info += "\n" + Serialize::format("System_RechargeMainUI_useRebate", rebate.multiple);
    resetScoolSize(need<ScrollView>("info"), info);
    selector().setGreyEnabled(true);
    // A recharge card has a limit of 1, so there is nothing to choose. The hidden selector still
    // supplies the count for confirm.
    selector().setVisible(!isRecharge);
}

int64_t ItemUseUI::getLimit(const BaseItemModel& item) const {
    return item.checkCommonType(ItemCommonType::kChongZhiKa) ? 1 : item.getCount();
}

void ItemUseUI::use(BaseItemModel& item, int64_t count) {
    if (const auto* plan = dynamic_cast<const PlanItemModel*>(&item)) return plan->useAsPlan(count);
    DepotManager::instance().useItem(item.getUid(), count);
}

// ---------------------------------------------------------------- combining

void ItemSynthesizeUI::initNode() {
    ItemUseUI::initNode();
    need<Label>("title").setString(Serialize::text("depot_ItemSynthesize_title"));
    if (const auto item = getItem(); item && item->isSpall())
        need<Button>("confirm").setString(Serialize::text("depot_ItemSynthesize_1"));
}

int64_t ItemSynthesizeUI::getLimit(const BaseItemModel& item) const {
    const auto* spall = dynamic_cast<const SpallItemModel*>(&item);
    if (!spall) return ItemUseUI::getLimit(item);
    const int64_t cost = spall->getSynthesizeCost();
    // For fragments the count means products: 25 fragments at a cost of 10 give a limit of 2. A
    // cost of 0 means they can't be combined, and the test also prevents a division by zero.
    return cost > 0 ? item.getCount() / cost : 0;
}

void ItemSynthesizeUI::confirm(BaseItemModel& item, int64_t count) {
    if (!item.isSpall()) return ItemUseUI::confirm(item, count);
    DepotManager::instance().synthesizeSpall(item.getUid(), count);
}
