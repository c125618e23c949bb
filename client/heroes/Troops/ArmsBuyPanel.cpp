/*
 * Puts a confirmation in front of each purchase in the general store. It names the price, the
 * amount and the item, and the base class buys the goods only when the player's consent calls
 * okHandler.
 */
#include "Item/ItemUtil.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Store/GeneralStorePanel.h"
#include "shared/items/StoreTables.h"

// The shop for the materials that awaken troops (兵种觉醒).
class ArmsBuyPanel : public GeneralStorePanel {
public:
    ArmsBuyPanel() : GeneralStorePanel({.storeType = 2}) {}

protected:
    void buy(const ItemShopConfig& goods, int price) override;
};
REGISTER_DIALOG(ArmsBuyPanel, "Awake.ArmsBuyPanel");

void ArmsBuyPanel::buy(const ItemShopConfig& goods, int price) {
    openDialog<CostConfirmPanel>(
        {.cost = price,
         .desc = Serialize::format("Troops_buyGoods", goods.num, ItemUtil::getName(goods.item_id)),
         .notips = "ArmsBuyPanel",
         .okHandler = [this, &goods, price] { GeneralStorePanel::buy(goods, price); }});
}
