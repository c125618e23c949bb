#pragma once

#include "Legion/FamilyDialog.h"

// Sacrifices: a few a day, each for the legion's funds and one's own contribution. Together they open boxes for all.
class FamilyDonatePanel : public FamilyDialog {
public:
    FamilyDonatePanel() { fileName = "MenuScene/NodeUI/FamilyDonate"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void openBox(int index);
};
