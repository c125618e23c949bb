/*
 * Shows one slot of a contest shop and requests its purchase. setData stores the slot and redraws
 * it; refreshNode then looks up the goods and decides between the buy button, the sold-out mark
 * and the text of an unmet condition. The lookup, the condition and the request depend on the shop
 * type and are virtual, so a derived view can replace them and keep the drawing.
 */
#include "Store/PeakContestShopItemView.h"

#include "Bag/OwnedNote.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/StoreItemView.h"
#include "platform/Widgets.h"
#include "shared/items/StoreTables.h"

void PeakContestShopItemView::setData(const ContestSlot& slot) {
    m_slot = slot;
    refreshNode();
}

Found<ContestGoods> PeakContestShopItemView::findGoods() const {
    // The honor table is searched by `trench`, the common one by `config_id`. Both kinds of
    // purchase send `trench`, but with the item id for honor goods and the row id for the others.
    if (m_type == PeakContestShopType::Honor) return TopArenaFirstShopConfig::find(m_slot.trench);
    return TopArenaCommonShopConfig::find(m_slot.config_id);
}

std::string PeakContestShopItemView::getLock() const {
    const auto goods = m_type == PeakContestShopType::Honor ? TopArenaFirstShopConfig::find(m_slot.trench) : nullptr;
    const int best = PeakContestManager::instance().getMyMaxRank();
    // A smaller rank is better, and 0 never meets the condition. If `need` is 10, a best rank of
    // 10 unlocks the goods, while 11 or 0 returns the text.
    return goods && (best == 0 || best > goods->need) ? goods->text : "";
}

void PeakContestShopItemView::refreshNode() {
    const auto goods = findGoods();
    need("unlock").setVisible(goods != nullptr);
    if (!goods) return;
    need<ItemNode>("unlock.item").initItem(goods->item_id, goods->item_num);
    showItemName(need<Label>("unlock.name"), goods->item_id);
    auto& price = need<Price>("unlock.price");
    price.show({goods->price_id, goods->price_num});
    price.setButton(need<Button>("unlock.buybutton"));
    showDiscount(need("unlock"), goods->discount);

    const std::string lock = getLock();
    // `buy_times` is the limit in the table row but the number already bought in the slot. A limit
    // of 3 with 3 bought leaves 0, which is sold out. Without a limit, `left` is 0 or less and
    // must not be used.
    const int left = goods->buy_times - m_slot.buy_times;
    const bool isLimited = goods->buy_times > 0, isSoldOut = isLimited && left <= 0;
    auto& note = need<Label>("unlock.num");
    note.setString(!lock.empty()             ? lock
                   : isLimited && !isSoldOut ? Serialize::format("Store_limit", left, goods->buy_times)
                                             : "");
    need<Label>("unlock.owned").setString(lock.empty() && !isSoldOut ? getOwnedMark(goods->item_id) : "");
    // The text of the condition is long and takes the place of the hidden button.
    note.setPlacement(lock.empty() ? Placement{.right = 12, .top = 6} : Placement{.right = 12, .bottom = 15});
    // The condition takes precedence: locked goods show neither the button nor the sold-out mark,
    // even if their limit is used up.
    need("unlock.buybutton").setVisible(lock.empty() && !isSoldOut);
    need("unlock.purchased").setVisible(lock.empty() && isSoldOut);
}

void PeakContestShopItemView::initNode() {
    need("unlock.buybutton").onTap([this] {
        // The goods are looked up at the tap, because setData can put another slot into this view
        // after the handler is set.
        const auto goods = findGoods();
        if (goods && canPay({{goods->price_id, goods->price_num}}, "Store_currencyLacks")) buy(*goods);
    });
}

void PeakContestShopItemView::buy(const ContestGoods& goods) {
    if (m_type == PeakContestShopType::Honor)
        PeakContestManager::instance().reqBuyHonorShop(m_slot.trench, goods.item_id);
    else
        PeakContestManager::instance().reqBuyPeakShop(m_slot.trench, goods.id);
}
