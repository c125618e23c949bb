#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"

// The dialog in which the player selects a deputy for a hero (选择副将). It shows the recommended heroes first, then
// the others who can become his deputy. The strongest heroes are at the end of the list, because a deputy doesn't
// fight.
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
    int m_leaving = 0;  // a hero who is leaving the line-up to become the deputy
};
