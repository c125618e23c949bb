#pragma once

#include <functional>

#include "Arena/BasePlayer.h"
#include "LineUp/FormationPanel.h"

// The line-up dialog of the arena. It edits the player's defence, or the line-up for an attack on another lord. In both
// cases, it first shows the saved defence. Nothing is sent before the player confirms.
class ArenaEmbattlePanel : public FormationPanel {
public:
    struct Args {
        bool isDefender = true;
        BasePlayer player;                                 // the lord who is attacked
        std::function<void(const LineUp&)> battleHandler;  // starts the attack
        FIELDS(isDefender);
    };
    explicit ArenaEmbattlePanel(Args args) : m_args(std::move(args)) {}

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    void refreshBaseInfo() override;
    std::string getRefusal() const override;
    void onConfirm() override;

private:
    const Args m_args;
};
