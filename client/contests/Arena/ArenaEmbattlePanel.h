#pragma once

#include <functional>

#include "Arena/BasePlayer.h"
#include "LineUp/EmbattleHeroPanel.h"

// The line-up for the arena: the defence, which is saved, or the attack on a lord, which begins as the defence stands.
class ArenaEmbattlePanel : public EmbattleHeroPanel {
public:
    struct Args {
        bool isDefender = true;
        BasePlayer player;                                 // whom the attack is for
        std::function<void(const LineUp&)> battleHandler;  // begins it
        FIELDS(isDefender);
    };
    explicit ArenaEmbattlePanel(Args args) : EmbattleHeroPanel(Setup{}), m_args(std::move(args)) {}

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    void refreshBaseInfo() override;
    void gotoBattle(const LineUp&, bool /*isOnceKey*/) override {}  // nothing is sent before the player confirms
    void onConfirmBtnClick() override;

private:
    const Args m_args;
};
