#pragma once

#include "Family/FamilyDialog.h"

// A letter to all members; one every five minutes.
class FamilyMailPanel : public FamilyDialog {
public:
    FamilyMailPanel() { fileName = "MenuScene/NodeUI/FamilyMail"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel&) override { refreshButton(); }

private:
    void onFamilySendMail() override;
    void refreshButton();
    void send();
};

// Raises the legion's level, for which its members have earned the score.
class FamilyLevelUpPanel : public FamilyDialog {
public:
    FamilyLevelUpPanel() { fileName = "MenuScene/NodeUI/FamilyLevelUp"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void onFamilyUpgrade() override { close(); }
};
