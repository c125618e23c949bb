#pragma once

#include "Achieve/AchieveManager.h"
#include "NodeUI.h"

// The page of the main line: every mission of it that has been opened.
class MainTabNode : public NodeUI, public AchieveObserver {
public:
    MainTabNode() { fileName = "MenuScene/NodeUI/TaskThread"; }
    void onEnter() override;
    void onRefreshAchieve(AchieveType) override { refreshItems(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refreshItems(); }

private:
    void refreshItems();
};
