#pragma once

#include "Dialog.h"
#include "Match/MatchManager.h"

// The way into the ranked match: the player's tier, the season, and where he can fight.
class MatchPanel : public Dialog, public MatchObserver {
public:
    MatchPanel() { fileName = "MenuScene/NodeUI/MatchingMain"; }

    void onGetMatchInfo() override { refresh(); }
    void onMatchRankLvChanged(int /*old*/, int /*now*/) override { refresh(); }
    void onApplyTeamMatch() override;

protected:
    void initNode() override;

private:
    void refresh();
    void showArea(int id);
    void fight(MatchRelationType relation);

    int m_area = 0;  // that is shown
};
