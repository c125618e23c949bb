#pragma once

#include "Legion/FamilyDialog.h"

// The dividend: what each post gets, and the player's own share.
class FamilyBonusView : public FamilyDialog {
public:
    FamilyBonusView() { fileName = "MenuScene/NodeUI/FamilyBonus"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;
};
