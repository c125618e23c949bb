#pragma once

#include <optional>

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"

// A row with a mission of a trend: target, progress and remaining time.
class TianXiaAchieveView : public NodeView {
public:
    TianXiaAchieveView() { fileName = "MenuScene/NodeUI/GreatEventsItem"; }
    void setModel(const Achieve& achieve);

protected:
    void initData() override;

private:
    std::optional<Achieve> m_achieve;
};

// The dialog of a trend. Its missions open one after another, each with a time limit. This is the trend of the world
// (天下大势).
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
