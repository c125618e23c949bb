#pragma once

#include "Dialog.h"
#include "Recharge/SystemManager.h"

// The recharge shop (商城): packs of diamonds for real money, and the bonus of the next purchase.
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
