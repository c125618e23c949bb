#pragma once

#include "Dialog.h"
#include "RewardItem.h"

// Shows a list of rewards (获得奖励). Several of these dialogs can be open, so that the player sees all rewards if two
// messages arrive at once.
class RewardPanel : public Dialog {
public:
    struct Args {
        RewardList rewards;
        FIELDS(rewards);
    };
    explicit RewardPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    Args m_args;
};
