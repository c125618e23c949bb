#pragma once

#include "Dialog.h"
#include "RewardItem.h"

// Rewards with their counts. Several may be open: none is lost when two come at once.
class RewardPanel : public Dialog {
public:
    struct Args {
        RewardList rewards;  // a list alone is the argument, too
        FIELDS(rewards);
    };
    explicit RewardPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    Args m_args;
};
