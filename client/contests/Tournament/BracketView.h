#pragma once

#include <functional>

#include "NodeView.h"
#include "Tournament/CompetitionBracket.h"
#include "Tournament/CompetitionCalendar.h"

// The knockout as a mountain: sixteen lords at its foot, the champion on the top. The roads of those who went up are
// golden. It shows the bracket that the manager has on show.
class BracketView : public NodeView {
public:
    BracketView() { fileName = "GameScene/NodeUI/CompetitionIng"; }
    void show(CompetitionState stage);

protected:
    void initData() override;

private:
    void showLevel(int level, CompetitionState stage);
    void showWinner(CompetitionState stage);
    void showRoads(CompetitionState stage);
    static void bet(int level, int match);
};
