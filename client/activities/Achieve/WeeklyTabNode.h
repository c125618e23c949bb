#pragma once

#include "Achieve/VitalityManager.h"
#include "NodeUI.h"

// The page of vitality: today's boxes, this week's, and the missions that fill both.
class WeeklyTabNode : public NodeUI, public VitalityObserver {
public:
    WeeklyTabNode() { fileName = "MenuScene/NodeUI/TakeForWeekBg"; }
    void onEnter() override;
    void onGetAchieveInfo(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, int) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetBoxReward(int, VitalityBoxType) override { refreshBoxes(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshBoxes();
};
