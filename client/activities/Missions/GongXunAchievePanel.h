#pragma once

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeUI.h"

// The page for merit (功勋) or prestige (军威), with their missions and reward boxes. When the highest total is
// reached, no more missions are shown.
class GongXunTabNode : public NodeUI, public AchieveObserver {
public:
    explicit GongXunTabNode(AchieveType type = AchieveType::kGongXun) : m_type(type) {
        fileName = "MenuScene/NodeUI/TaskMeritorious";
    }
    void onEnter() override;
    void onRefreshAchieve(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetGongXunBoxReward(int) override { refresh(); }
    void onGetWeiWangBoxReward() override { refresh(); }

protected:
    void initNode() override;

private:
    void showBoxBar();
    void refresh();

    const AchieveType m_type;
    std::vector<int> m_boxes;  // ids of the boxes on the bar
};

// A dialog with the page for merit (功勋任务).
class GongXunAchievePanel : public Dialog {
public:
    GongXunAchievePanel() : GongXunAchievePanel(AchieveType::kGongXun) {}

protected:
    explicit GongXunAchievePanel(AchieveType type);
    void initNode() override;

private:
    const AchieveType m_type;
};

// A dialog with the page for prestige (军威), which players get for missions of a legion war.
class WeiWangAchievePanel : public GongXunAchievePanel {
public:
    WeiWangAchievePanel() : GongXunAchievePanel(AchieveType::kWeiWang) {}
};
