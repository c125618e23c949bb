#pragma once

#include "Legion/FamilyDialog.h"

// The dividend of the legion (军团分红): the amount for each post, and the button that takes the player's own share.
class FamilyBonusView : public FamilyDialog {
public:
    FamilyBonusView() { fileName = "MenuScene/NodeUI/FamilyBonus"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;
};
