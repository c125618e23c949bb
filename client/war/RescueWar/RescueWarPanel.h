#pragma once

#include "LegionWar/LegionWarPanel.h"
#include "RescueWar/RescueWarData.h"

// The dialog of the rescue war (勤王战). It shows the announcement, the registration, the opponents and the winners.
class RescueWarPanel : public ResponseWarPanel {
public:
    RescueWarPanel() : ResponseWarPanel({.title = "Entrant_war_3", .signUp = "Entrant_state_2"}) {}
    const ResponseWarData& getData() const override { return EntrantManager::instance().getRescueWarData(); }
    void request() override { EntrantManager::instance().onRescueInfoRequest(); }
    void respond() override { EntrantManager::instance().onRescueResponseRequest(); }
    void openRanking() override;
    void openAreaRanking() override;
    RewardList getFirstPrize() const override;
    std::vector<WarWinner> getWinners() const override;
    Layouts getLayouts() const override {
        return {"RescueEmperor/RescueEmperorPreview", "RescueEmperor/RescueWarResult"};
    }

    void onRescueInfoReply() override { refresh(); }
    void onRescueResponseReply() override { refresh(); }
    void onRescueResultReply() override { refresh(); }

protected:
    void initNode() override;
};

// The rankings of the lords in a rescue war (本场排行) or in the whole competition area (赛区排行).
class RescueWarRankPanel : public Dialog, public EntrantObserver {
public:
    enum class DataType {
        kBattle = 1,
        kArea = 2
    };
    struct Args {
        DataType dataType = DataType::kBattle;
        FIELDS(dataType);
    };
    explicit RescueWarRankPanel(Args args) : m_args(args) { fileName = "RescueEmperor/RescueEmperorRewardRank"; }
    void onRescueResultReply() override { refresh(); }
    void onRescueAreaRankReply() override { refresh(); }

protected:
    void initNode() override;
    void initListener() override;

private:
    void refresh();
    const Args m_args;
    RescueRankType m_type = RescueRankType::kShaDi;
};
