#pragma once

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"

// A row in the list of the MainLineAchievePanel: a step, or the main mission of the chapter.
class MainAchieveView : public NodeView {
public:
    explicit MainAchieveView(bool isHead) {
        fileName = isHead ? "MenuScene/NodeUI/RoleMissionMainHead" : "MenuScene/NodeUI/RoleMissionMainItem";
    }
    void setModel(const Achieve* achieve, bool isSelected);  // hides the row if `achieve` is null
};

// The dialog of the main missions (主线任务). It shows the open chapter with its next steps, and the details of the
// selected mission. A button opens the screen where the player completes it, or takes its reward.
class MainLineAchievePanel : public Dialog, public AchieveObserver {
public:
    MainLineAchievePanel() { fileName = "MenuScene/NodeUI/RoleMissionMain"; }
    bool isMainAchieveSelected() const;  // the chapter's main mission is selected
    void onRefreshAchieve(AchieveType type) override { refreshIf(type); }
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { refreshIf(type); }
    void onGetAchieveReward(AchieveType type, int) override { refreshIf(type); }

protected:
    void initNode() override;

private:
    void refreshIf(AchieveType type) {
        if (type == AchieveType::kMainLine) refresh();
    }
    void refresh();
    void showDetails(const Achieve& achieve);

    std::vector<MainAchieveView*> m_rows;  // the steps, then the main mission, which is at the top of the list
    std::vector<int> m_ids;                // ids of the missions in the rows; 0 for none
    int m_selected = 0;
};
