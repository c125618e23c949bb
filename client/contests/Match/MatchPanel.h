#pragma once

#include "Dialog.h"
#include "Match/MatchManager.h"

// The main dialog of the match (争霸赛): the player's tier, the season, the areas, and the buttons for a match alone or
// in a team.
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

    int m_area = 0;  // id of the area that is shown (MatchingAreaConfig)
};
