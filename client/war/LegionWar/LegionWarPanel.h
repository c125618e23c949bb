#pragma once

#include "Legion/FamilyManager.h"
#include "LegionWar/LegionWarData.h"
#include "RewardItem.h"
#include "WarWeek/WarPanel.h"

// Base class for the dialogs of the legion war and the rescue war (RescueWarPanel). In both wars, the members register
// their legion. Both dialogs use the stages in LegionWarStages.h, which call these functions for the differences.
class ResponseWarPanel : public WarPanel, public FamilyObserver {
public:
    using WarPanel::WarPanel;
    void initListener() override;
    const ResponseWarData& getData() const override = 0;
    void request() override = 0;
    virtual void respond() = 0;
    virtual void openRanking() = 0;
    virtual void openAreaRanking() {}
    virtual RewardList getFirstPrize() const = 0;
    virtual std::vector<WarWinner> getWinners() const = 0;  // the first three are shown
    struct Layouts {
        const char *signUp, *result;
    };
    virtual Layouts getLayouts() const {
        return {"MenuScene/NodeUI/LegionWarSignUp", "MenuScene/NodeUI/LegionWarResult"};
    }

    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }

protected:
    void showStage() override;
};

// The dialog of the legion war (军团战). It shows the announcement, the registration, the opponents and the winners.
class LegionWarPanel : public ResponseWarPanel {
public:
    LegionWarPanel() : ResponseWarPanel({.title = "LegionWar_title", .signUp = "Entrant_state_2"}) {}
    const ResponseWarData& getData() const override { return EntrantManager::instance().getLegionWarData(); }
    void request() override;
    void respond() override { EntrantManager::instance().onLegionWarResponseRequest(); }
    void openRanking() override;
    RewardList getFirstPrize() const override;
    std::vector<WarWinner> getWinners() const override;

    void onLegionWarInfoReply() override { refresh(); }
    void onLegionWarResponseReply() override { refresh(); }
    void onLegionWarResultReply() override { refresh(); }

protected:
    void initNode() override;
};
