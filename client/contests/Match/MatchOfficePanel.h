#pragma once

#include "Dialog.h"
#include "Match/MatchManager.h"
#include "NodeUI.h"
#include "NodeView.h"

// The dialog of the tiers, which are called offices (官职). It also shows the rewards of the season.
class MatchOfficePanel : public Dialog {
public:
    MatchOfficePanel() { fileName = "MenuScene/NodeUI/MatchingLevelList"; }

protected:
    void initNode() override;
};

// The player's current office with its daily salary, and the list of all offices, highest first.
class MatchingLevelListLookPanel : public NodeUI, public MatchObserver {
public:
    MatchingLevelListLookPanel() { fileName = "MenuScene/NodeUI/MatchingLevelListLook"; }
    void onEnter() override;

    void onGetMatchInfo() override { refresh(); }
    void onGetRewardInfo() override { refresh(); }
    void onPickUpDailyReward() override { refresh(); }
    void onPickUpLevelReward(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};

// A row in the list of offices.
class MatchOfficeItemView : public NodeView {
public:
    MatchOfficeItemView() { fileName = "MenuScene/NodeUI/MatchingLevelListItem"; }
    void setModel(int tier);

protected:
    void initNode() override;

private:
    int m_tier = 1;
};

// Shows the daily salary of an office (每日俸禄), or the box that a player can take once after he has reached the
// office (官职宝箱).
class MatchOfficeBoxPanel : public Dialog, public MatchObserver {
public:
    struct Args {
        int level = 1;  // the tier
        bool isSalary = false;
    };
    explicit MatchOfficeBoxPanel(Args args);

    void onGetRewardInfo() override { refresh(); }
    void onPickUpDailyReward() override { showPay(); }
    void onPickUpLevelReward(int) override { showPay(); }

protected:
    void initNode() override;

private:
    void changeTier(int step);
    void refresh();
    void showPay();

    const bool m_isSalary;
    const int m_own;  // the player's tier when the dialog opened
    int m_tier;
};
