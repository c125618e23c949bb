#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"

// Whom a hero can take as a deputy: those who are recommended for him, then all others who can come, the strongest
// last: a deputy doesn't fight.
class LegionSelectPanel : public Dialog, public GameStageObserver {
public:
    struct Args {
        int heroId = 0, pos = 1;
        FIELDS(heroId, pos);
    };
    explicit LegionSelectPanel(Args args);
    void onEmbattleHeros() override;

protected:
    void initNode() override;

private:
    void select(int deputyId, bool isSure = false);
    Args m_args;
    int m_leaving = 0;  // who leaves the line-up to become a deputy
};
