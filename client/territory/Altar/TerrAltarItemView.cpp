/*
 * Draws a shop card from a ShopGoods value in one of three looks: locked, for sale or sold out.
 * setGoods keeps the value and redraws at once only if the card is running. A tap on the button
 * goes to the handler that the owner has set, so the card knows nothing of slots or requests.
 */
#include "Altar/TerrAltarItemView.h"

#include "Bag/OwnedNote.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

void TerrAltarItemView::initNode() {
    need("buy").onTap([this] {
        if (m_buyHandler) m_buyHandler();
    });
}

void TerrAltarItemView::setGoods(ShopGoods goods) {
    m_goods = std::move(goods);
    if (isRunning()) refreshNode();
}

void TerrAltarItemView::refreshNode() {
    const bool isLocked = m_goods.isLocked(), isSoldOut = m_goods.isSoldOut();
    need("kong_bg").setVisible(isLocked);
    need<Label>("kong_bg.condition").setString(m_goods.condition);
    need("bg").setVisible(!isLocked);
    need("buy").setVisible(!isLocked && !isSoldOut);
    need("tips").setVisible(!isLocked && isSoldOut);
    auto* price = find<Price>("price");
    if (price) price->setVisible(!isLocked && !isSoldOut);
    // The hidden `bg` of a locked card keeps its old content, because goods with item id 0 have
    // nothing to draw.
    if (isLocked) return;
    auto& item = need<ItemNode>("bg.item");
    item.initItem(m_goods.item.id, m_goods.item.count);
    auto& name = need<Label>("bg.itemName");
    name.setString(m_goods.name);
    name.setColorId("Q" + std::to_string(item.getQuality()));
    // Shows the purchases that are left: a limit of 5 with 2 bought gives "(3/5)". Goods without a
    // limit get no such text.
    const std::string limit = m_goods.maxBuyTime > 0 ? "(" + std::to_string(m_goods.maxBuyTime - m_goods.buyTime) +
                                                           "/" + std::to_string(m_goods.maxBuyTime) + ")"
                                                     : "";
    need<Label>("bg.number").setString(isSoldOut ? "" : getOwnedMark(m_goods.item.id) + limit);
    need("bg").setOpacity(isSoldOut ? 128 : 255);
    auto& button = need<Button>("buy");
    if (!price) return showPrice(button, m_goods.price);
    price->show(m_goods.price);
    price->setButton(button);
}
