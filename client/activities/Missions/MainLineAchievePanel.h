#pragma once

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"

// A mission of the main line in the list at the left: a step, or the head of the chapter.
class MainAchieveView : public NodeView {
public:
    explicit MainAchieveView(bool isHead) {
        fileName = isHead ? "MenuScene/NodeUI/RoleMissionMainHead" : "MenuScene/NodeUI/RoleMissionMainItem";
    }
    void setModel(const Achieve* achieve, bool isSelected);  // null hides it
};

// The main line: the chapter that is open, its next steps, and what the chosen one is about. It leads to where that is
// done, and pays for it afterwards.
class MainLineAchievePanel : public Dialog, public AchieveObserver {
public:
    MainLineAchievePanel() { fileName = "MenuScene/NodeUI/RoleMissionMain"; }
    bool isMainAchieveSelected() const;  // the head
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

    std::vector<MainAchieveView*> m_rows;  // the head comes last
    std::vector<int> m_ids;                // of the missions in them, 0 for none
    int m_selected = 0;
};
