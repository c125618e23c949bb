#pragma once

#include "NodeUI.h"
#include "Quest/DailyAchieveManager.h"

// The page of the daily quests: how many are left today, other quests for a price or after a while, and the quests.
class DailyTabNode : public NodeUI, public DailyAchieveObserver {
public:
    DailyTabNode() { fileName = "MenuScene/NodeUI/DailyQuest"; }
    void onEnter() override;
    void onDailyAchieveRefresh() override;
    void onAchieveUpdate() override { refreshHeader(); }

protected:
    void initNode() override;

private:
    void refreshHeader();
    void refreshQuests();
};
