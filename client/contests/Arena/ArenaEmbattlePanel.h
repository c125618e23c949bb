#pragma once

#include <functional>

#include "Arena/BasePlayer.h"
#include "LineUp/FormationPanel.h"

// The line-up for the arena: the defence, which is saved, or the attack on a lord, which begins as the defence stands.
// Nothing is sent before the player confirms.
class ArenaEmbattlePanel : public FormationPanel {
public:
    struct Args {
        bool isDefender = true;
        BasePlayer player;                                 // whom the attack is for
        std::function<void(const LineUp&)> battleHandler;  // begins it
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
