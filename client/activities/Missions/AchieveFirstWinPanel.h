#pragma once

#include <vector>

#include "Dialog.h"
#include "Home/MenuButton.h"
#include "Missions/AchieveManager.h"

// The missions that an entry button of the home screen stands for: the day's first wins.
struct FirstWins {
    std::vector<int> indices;  // ids, in their order
    AchieveType type = AchieveType::kGongXun;
    std::vector<Achieve> getAchieves() const;  // those that the lord has
};

// What the first wins of the day bring.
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

// Its button: it stands out while a reward waits, and goes once all were taken.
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
    void initTouchEvent() override;
    void addCustomListener() override;
    std::optional<bool> getRedDotValue() const override;

private:
    void refreshLook();
    const Args m_args;
};
