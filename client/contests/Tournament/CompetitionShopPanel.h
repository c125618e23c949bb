#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Store/PeakContestShopItemView.h"
#include "Store/StoreManager.h"

// An item in the shop for bet points.
class CompetitionShopItemView : public PeakContestShopItemView {
protected:
    Found<ContestGoods> findGoods() const override;
    std::string getLock() const override { return {}; }
    void buy(const ContestGoods& goods) override;
};

// The shop (竞猜积分商店) where players spend the bet points that they get in the tournament.
class CompetitionShopPanel : public Dialog, public StoreObserver, public DepotObserver {
public:
    CompetitionShopPanel() { fileName = "GameScene/NodeUI/CompetitionShop"; }
    void onRefreshCompetionStore(const std::vector<ContestSlot>& slots) override;
    void itemUpdate(const RewardList& gains) override;

protected:
    void initNode() override;
};
