#pragma once

#include "Dialog.h"
#include "Recharge/SystemManager.h"

// What can be bought for money, and what comes on top.
class RechargeMainUI : public Dialog, public SystemObserver {
public:
    RechargeMainUI() { fileName = "MenuScene/NodeUI/RechargeMain"; }
    void onBuyShopItem(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshDiamondBuyReward();
};
