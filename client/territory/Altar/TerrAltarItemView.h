#pragma once

#include <functional>
#include <string>

#include "NodeView.h"
#include "RewardItem.h"

// What a card of a shop offers.
struct TerrGoods {
    RewardItem item;  // id 0: nothing is offered
    std::string name;
    int buyTime = 0, maxBuyTime = 0;  // 0: without a limit
    RewardItem price;
    std::string condition;  // what opens the place, while it is locked

    bool isLocked() const { return item.id == 0; }
    bool isSoldOut() const { return maxBuyTime > 0 && buyTime >= maxBuyTime; }
};

// Goods on a card. The price stands in the button, or in the layout's `price`; then the button is grey while the player
// can't pay it.
//
//   auto card = create<TerrAltarItemView>();
//   card->setBuyHandler([this] { buy(); });
//   card->setGoods(goods);
class TerrAltarItemView : public NodeView {
public:
    explicit TerrAltarItemView(const char* layout = "MenuScene/NodeUI/TaiXueYuan10") { fileName = layout; }
    void setGoods(TerrGoods goods);
    void setBuyHandler(std::function<void()> handler) { m_buyHandler = std::move(handler); }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    TerrGoods m_goods;
    std::function<void()> m_buyHandler;
};
