#pragma once

#include "Dialog.h"
#include "WarMap/WarMap.h"

// What the barracks shop of a legion war gives for the points that its purchases have earned.
class BarracksSoreAwardPanel : public Dialog, public WarMapObserver {
public:
    struct Args {
        int storeNumber = 0;  // of LegionWarShopJifenConfig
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
