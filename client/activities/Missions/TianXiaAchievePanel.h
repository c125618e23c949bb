#pragma once

#include <optional>

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"

// A row in the TianXiaAchievePanel: a mission with its target, progress and remaining time.
class TianXiaAchieveView : public NodeView {
public:
    TianXiaAchieveView() { fileName = "MenuScene/NodeUI/GreatEventsItem"; }
    void setModel(const Achieve& achieve);

protected:
    void initNode() override;

private:
    std::optional<Achieve> m_achieve;
};

// The dialog of a trend (大势), a series of missions with time limits. This class itself shows the trend of the world
// (天下大势). Its list is always empty, because AchieveManager ignores these missions.
class TianXiaAchievePanel : public Dialog, public AchieveObserver {
public:
    TianXiaAchievePanel() : TianXiaAchievePanel(AchieveType::kTianXiaDaShi) {}
    void onRefreshAchieve(AchieveType type) override;
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { onRefreshAchieve(type); }
    void onGetAchieveReward(AchieveType type, int) override { onRefreshAchieve(type); }

protected:
    explicit TianXiaAchievePanel(AchieveType type);
    void initNode() override;

private:
    int firstOpen() const;

    const AchieveType m_type;
};

// The trend of a legion in a war (军团大势).
class JunTuanAchievePanel : public TianXiaAchievePanel {
public:
    JunTuanAchievePanel() : TianXiaAchievePanel(AchieveType::kJunTuanDaShi) {}
};
