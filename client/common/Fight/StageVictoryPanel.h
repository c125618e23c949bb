#pragma once

#include <functional>

#include "Dialog.h"

// A fight is won: stars and rewards; a touch leaves the battle. Other features open it with `isRobber`, and panels of
// their own derive from it.
class StageVictoryPanel : public Dialog {
public:
    struct Args {
        int starLv = 0;
        RewardList dropInfo;
        bool isRobber = false;           // it was no stage of the campaign: no stars, and `callback` leads on
        std::function<void()> callback;  // runs at home
        std::string note = "";           // in place of rewards
    };
    explicit StageVictoryPanel(Args args);
    void onExit() override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }
    virtual void leave();

    Args m_args;
};

// Leaves a campaign fight for the chapter that it was for, or for the screen that led to it; another one for home,
// where `callback` runs.
void leaveFight(bool isRobber, std::function<void()> callback);
