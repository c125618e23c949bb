#pragma once

#include <optional>

#include "Dialog.h"
#include "Missions/AchieveManager.h"
#include "NodeView.h"

// A step of a trend: what it is about, how far it is, how long it stays open.
class TianXiaAchieveView : public NodeView {
public:
    TianXiaAchieveView() { fileName = "MenuScene/NodeUI/GreatEventsItem"; }
    void setModel(const Achieve& achieve);

protected:
    void initData() override;

private:
    std::optional<Achieve> m_achieve;
};

// A trend: steps that open one after another, each for a while. The one of the world.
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

// The same for a legion at war.
class JunTuanAchievePanel : public TianXiaAchievePanel {
public:
    JunTuanAchievePanel() : TianXiaAchievePanel(AchieveType::kJunTuanDaShi) {}
};
