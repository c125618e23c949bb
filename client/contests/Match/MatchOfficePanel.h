#pragma once

#include "Dialog.h"
#include "Match/MatchManager.h"
#include "NodeUI.h"
#include "NodeView.h"

// The offices that tiers of the ranked match are: what they pay, and what a season brings.
class MatchOfficePanel : public Dialog {
public:
    MatchOfficePanel() { fileName = "MenuScene/NodeUI/MatchingLevelList"; }

protected:
    void initNode() override;
};

// The office held now with its salary, and all offices, the highest first.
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

// One office.
class MatchOfficeItemView : public NodeView {
public:
    MatchOfficeItemView() { fileName = "MenuScene/NodeUI/MatchingLevelListItem"; }
    void setModel(int tier);

protected:
    void initData() override;

private:
    int m_tier = 1;
};

// What an office pays: every day, or once to who reaches it.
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
    void page(int step);
    void refresh();
    void showPay();

    const bool m_isSalary;
    const int m_own;  // the tier held when it opened
    int m_tier;
};
