#pragma once

#include "Legion/FamilyDialog.h"

// The dialog for the conditions that lords must meet to join the legion.
class FamilyJoinRequestPanel : public Dialog, public FamilyObserver {
public:
    FamilyJoinRequestPanel() { fileName = "MenuScene/NodeUI/FamilyJoinRequest"; }

protected:
    void initNode() override;

private:
    void onMyFamilyChange() override;
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }
    void fillTiers();
    void showTiers(bool isShown);
    void setTier(int tier);
    void save();

    int m_tier = 0;  // required tier in the ranked match; 0: any
    struct Conditions {
        int level = 0, tier = 0;
        bool isAuto = true;
    } m_current;  // the legion's conditions, without the changes of the player
};
