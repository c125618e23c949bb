#pragma once

#include "Dialog.h"

// What can be bought for money.
class RechargeMainUI : public Dialog {
public:
    RechargeMainUI() { fileName = "MenuScene/NodeUI/RechargeMain"; }

protected:
    void initNode() override;
};
