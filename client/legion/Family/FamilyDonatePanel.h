#pragma once

#include "Family/FamilyDialog.h"

// Sacrifices: a few a day, each for the legion's funds and one's own contribution. Together they open boxes for all.
class FamilyDonatePanel : public FamilyDialog {
public:
    FamilyDonatePanel() { fileName = "MenuScene/NodeUI/FamilyDonate"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;
};

// One of those boxes.
class FamilyDonateReward : public FamilyDialog {
public:
    struct Args {
        int key = 1;
    };
    explicit FamilyDonateReward(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/TaskBattlefieldBox"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    const Args m_args;
};
void from_json(const nlohmann::json& json, FamilyDonateReward::Args& args);
