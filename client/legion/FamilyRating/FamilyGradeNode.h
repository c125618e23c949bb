#pragma once

#include "FamilyRating/FamilyRatingManager.h"
#include "NodeView.h"

// The grades of the player's legion: what each adds, what the next one takes, and what is paid for them.
class FamilyGradeNode : public NodeView, public FamilyObserver, public FamilyRatingObserver {
public:
    FamilyGradeNode() { fileName = "MenuScene/NodeUI/FamilyGrade"; }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void onMyFamilyChange() override { refresh(); }
    void onRatingUp() override;
    void refresh();
    void browse(int grade);
    void showGrade(const GameRatingData& rating);
    void showRewards(const GameRatingData& rating);

    int m_own = -1;   // the legion's grade
    int m_shown = 1;  // the one that the player looks at
};
