#pragma once

#include "Dialog.h"

// Shows rewards one after another. When all are visible, a tap closes the dialog.
class Reward : public Dialog {
public:
    struct Args {
        RewardList reward;
        bool isCompleteCount = false;  // don't shorten large counts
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
