#pragma once

#include <functional>

#include "NodeView.h"
#include "Tournament/CompetitionBracket.h"
#include "shared/contests/CompetitionCalendar.h"

// The bracket of the tournament's knockout, drawn as a mountain: sixteen lords at its foot, the champion at the top.
// The paths of the winners are golden. Shows the bracket that CompetitionManager::getBattleRank() returns.
class BracketView : public NodeView {
public:
    BracketView() { fileName = "GameScene/NodeUI/CompetitionIng"; }
    void show(CompetitionState stage);

protected:
    void initNode() override;

private:
    void showLevel(int level, CompetitionState stage);
    void showWinner(CompetitionState stage);
    void showRoads(CompetitionState stage);
    static void bet(int level, int match);
};
