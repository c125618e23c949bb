#pragma once

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeUI.h"

// Merit, or prestige: the missions that bring it, and the boxes that it opens. Once it is full there is nothing more to
// do.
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
    std::vector<int> m_boxes;  // ids
};

// The same by itself.
class GongXunAchievePanel : public Dialog {
public:
    GongXunAchievePanel() : GongXunAchievePanel(AchieveType::kGongXun) {}

protected:
    explicit GongXunAchievePanel(AchieveType type);
    void initNode() override;

private:
    const AchieveType m_type;
};

// Prestige is won in a legion's war.
class WeiWangAchievePanel : public GongXunAchievePanel {
public:
    WeiWangAchievePanel() : GongXunAchievePanel(AchieveType::kWeiWang) {}
};
