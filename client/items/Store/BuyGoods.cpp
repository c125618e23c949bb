/*
 * Puts a confirmation dialog in front of purchases that cost diamonds and lets all others go ahead
 * directly.
 */
#include "Store/BuyGoods.h"

#include "Bag/OwnedNote.h"
#include "Item/ItemUtil.h"
#include "Questions/CostConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "shared/items/ItemIds.h"

void buyGoods(int itemId, const RewardItem& price, std::function<void()> buy, std::function<bool()> isOffered) {
    // For other currencies `buy` runs at once, and `isOffered` is dropped without being called.
    if (price.id != ItemId::kDiamond) return buy();
    g_scene->openDialog<CostConfirmPanel>({.cost = price.count,
                                           .desc = Serialize::format("Store_buy", ItemUtil::getName(itemId)),
                                           .note = getOwnedWarning(itemId),
                                           .okHandler = std::move(buy),
                                           .check = std::move(isOffered)});
}
