#pragma once

#include "Fight/FightResultBasePanel.h"

// Men that the fight which has just ended has cost the other side, where that counts.
int64_t damageDealt();

// A fight is lost. A touch leaves the battle, as in StageVictoryPanel.
class StageFailedPanel : public FightResultBasePanel {
public:
    struct Args {
        std::function<void()> embattle;  // opens the line-up at home, if a better one stands ready
        std::function<void()> callback;  // runs at home
        std::function<void()> leave;     // in place of the way home
        std::optional<int64_t> damage;   // where it counts, it stands in place of the defeat
    };
    explicit StageFailedPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }
    std::string getJumpToTargetScene() const override { return "MenuScene"; }
    std::function<void()> getSwitchSceneCallback() const override { return m_args.callback; }

private:
    void leave() const;
    const Args m_args;
};
