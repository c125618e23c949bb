#pragma once

#include "Fight/FightResultBasePanel.h"

// Returns how many soldiers the defender has lost in the fight that has just ended. The results of some boss fights
// show this number.
int64_t damageDealt();

// Shown after a lost fight (失败). A tap leaves the battle.
class StageFailedPanel : public FightResultBasePanel {
public:
    struct Args {
        std::function<void()> embattle;  // opens the line-up at home; null hides the button for it
        std::function<void()> callback;  // called after the return home, unless the player opens the line-up
        std::function<void()> leave;     // called by a tap beside the buttons, instead of returning home
        std::optional<int64_t> damage;   // shown instead of the word 失败, in fights that count the damage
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
