#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Store/PeakContestShopItemView.h"
#include "Store/StoreManager.h"

// A good of the tournament's shop.
class CompetitionShopItemView : public PeakContestShopItemView {
protected:
    const ContestGoods* findGoods() const override;
    std::string getLock() const override { return {}; }
    void buy(const ContestGoods& goods) override;
};

// What the points won by bets on the tournament buy.
class CompetitionShopPanel : public Dialog, public StoreObserver, public DepotObserver {
public:
    CompetitionShopPanel() { fileName = "GameScene/NodeUI/CompetitionShop"; }
    void onRefreshCompetionStore(const std::vector<ContestSlot>& slots) override;
    void itemUpdate(const RewardList& gains) override;

protected:
    void initNode() override;
};
