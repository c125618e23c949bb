#pragma once

#include "Dialog.h"
#include "WarMap/WarMap.h"

// The rewards for the points that a legion gets for its joint purchases in the barracks shop.
class BarracksSoreAwardPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        int storeNumber = 0;  // `share_shop_num` in LegionWarShopJifenConfig
        int myScore = 0;
        FIELDS(storeNumber, myScore);
    };
    explicit BarracksSoreAwardPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/ActivityHappyTurnTableDay";
    }
    void onWarShopStart() override;
    void onReceiveBarracksScoreAwards() override;

protected:
    void initNode() override;

private:
    const Args m_args;
};
