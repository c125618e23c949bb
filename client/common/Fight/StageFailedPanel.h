#pragma once

#include "Fight/FightResultBasePanel.h"

// A fight is lost. A touch leaves the battle; other features open it with `isRobber`, as StageVictoryPanel.
class StageFailedPanel : public FightResultBasePanel {
public:
    struct Args {
        bool isRobber = false;
        std::function<void()> callback;  // runs at home
        std::optional<int64_t> damage;   // where it counts, it stands in place of the defeat
    };
    explicit StageFailedPanel(Args args);
    void onExit() override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }
    virtual void leave();
    std::string getJumpToTargetScene() const override { return "MenuScene"; }
    std::function<void()> getSwitchSceneCallback() const override { return m_args.callback; }

    Args m_args;
};
