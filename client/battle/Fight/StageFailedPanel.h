#pragma once

#include "Fight/FightResultBasePanel.h"

// Returns how many soldiers the defender has lost in the fight that has just ended. Fights against bosses show this.
int64_t damageDealt();

// Shown after a lost fight (战斗失败). A tap leaves the battle.
class StageFailedPanel : public FightResultBasePanel {
public:
    struct Args {
        std::function<void()> embattle;  // opens the line-up at home; null if the player has no better heroes for it
        std::function<void()> callback;  // called after the return home
        std::function<void()> leave;     // called instead of returning home
        std::optional<int64_t> damage;   // shown instead of the defeat, in fights that count the damage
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
