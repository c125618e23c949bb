#pragma once

#include "Achieve/VitalityManager.h"
#include "NodeView.h"

// What the legion does together: its missions of the day, and the boxes that they open for the member and for all.
class FamilyTaskNode : public NodeView, public VitalityObserver {
public:
    FamilyTaskNode() { fileName = "MenuScene/NodeUI/FamilyActive"; }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void onGetAchieveInfo(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, int) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetFamilyTaskInfo() override;
    void onGetFamilyBoxReward(int, VitalityBoxType) override { refresh(); }
    void refresh();
};
