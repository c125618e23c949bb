#pragma once

#include "Legion/FamilyDialog.h"

// What the legion asks of who wants to join it.
class FamilyJoinRequestPanel : public Dialog, public FamilyObserver {
public:
    FamilyJoinRequestPanel() { fileName = "MenuScene/NodeUI/FamilyJoinRequest"; }

protected:
    void initNode() override;

private:
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }
    void fillTiers();
    void showTiers(bool isShown);
    void setTier(int tier);
    void save();

    int m_tier = 0;  // 0: any
};
