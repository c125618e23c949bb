#pragma once

#include <functional>
#include <string>

#include "NodeView.h"
#include "RewardItem.h"

// The goods on a card of a shop.
struct ShopGoods {
    RewardItem item;  // id 0: the slot is locked or empty
    std::string name;
    int buyTime = 0, maxBuyTime = 0;  // maxBuyTime 0: no limit
    RewardItem price;
    std::string condition;  // text for a locked slot: what unlocks it

    bool isLocked() const { return item.id == 0; }
    bool isSoldOut() const { return maxBuyTime > 0 && buyTime >= maxBuyTime; }
    // True if the player can still buy what `offer` contained, at the same price.
    bool continues(const ShopGoods& offer) const {
        return !isSoldOut() && item.id == offer.item.id && item.count == offer.item.count &&
               price.id == offer.price.id && price.count == offer.price.count;
    }
};

// A card that sells goods. The price is in the button or, if the layout has a node `price`, there.
//
//   auto card = create<TerrAltarItemView>();
//   card->setBuyHandler([this] { buy(); });
//   card->setGoods(goods);
class TerrAltarItemView : public NodeView {
public:
    explicit TerrAltarItemView(const char* layout = "MenuScene/NodeUI/TaiXueYuan10") { fileName = layout; }
    void setGoods(ShopGoods goods);
    void setBuyHandler(std::function<void()> handler) { m_buyHandler = std::move(handler); }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    ShopGoods m_goods;
    std::function<void()> m_buyHandler;
};
