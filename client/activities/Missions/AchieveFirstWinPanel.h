#pragma once

#include <vector>

#include "Dialog.h"
#include "Home/MenuButton.h"
#include "Missions/AchieveManager.h"

// The missions of the day's first wins (每日首胜). The button on the home screen has their ids in OpenLevelConfig.
struct FirstWins {
    std::vector<int> indices;  // ids of the missions, in the order of the dialog
    AchieveType type = AchieveType::kGongXun;
    std::vector<Achieve> getAchieves() const;  // only missions that the server has sent
};

// The dialog of the day's first wins (每日首胜), with their rewards.
class AchieveFirstWinPanel : public Dialog, public AchieveObserver {
public:
    struct Args {
        FirstWins wins;
    };
    explicit AchieveFirstWinPanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/MatchingFirstWin";
    }
    void onEnter() override;
    void onRefreshAchieve(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    const Args m_args;
};

// The button on the home screen that opens the AchieveFirstWinPanel. It is hidden when all rewards are taken.
class AchieveFirstWinBtn : public MenuButton, public AchieveObserver {
public:
    struct Args {
        FirstWins wins;
        FIELDS(named("indices", wins.indices), named("achieve_type", wins.type));
    };
    explicit AchieveFirstWinBtn(Args args = {}) : m_args(std::move(args)) {}
    void onRefreshAchieve(AchieveType) override { refreshLook(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refreshLook(); }
    void onGetAchieveReward(AchieveType, int) override { refreshLook(); }

protected:
    void initTap() override;
    void addCustomListener() override;
    std::optional<bool> getRedDotValue() const override;

private:
    void refreshLook();
    const Args m_args;
};
