#pragma once

#include "Dialog.h"

// Rewards that pop up one after another; a tap then closes them.
class Reward : public Dialog {
public:
    struct Args {
        RewardList reward;
        bool isCompleteCount = false;  // the cells write counts in full
        float deltaY = 0;
        FIELDS(reward, isCompleteCount, deltaY);
    };
    explicit Reward(Args args);

protected:
    void initNode() override;
    void onOpen() override;
    void onTouchMask(const Touch&) override {
        if (m_canClose) close();
    }

private:
    Args m_args;
    bool m_canClose = false;
};
