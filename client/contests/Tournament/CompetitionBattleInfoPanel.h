#pragma once

#include <vector>

#include "Dialog.h"
#include "PeakArena/PeakContestBattleInfoListView.h"
#include "TabGroup.h"
#include "Tournament/CompetitionManager.h"
#include "proto/CrossServerBattle.pb.h"

// A row for a fight of the tournament. If the player takes part in the fight, he is on the left, even if the other lord
// attacked. Fights of the preliminaries have no replay. Instead, their rows show how many rounds the fight took.
class CompetitionBattleInfoItem : public PeakContestBattleInfoListView {
public:
    explicit CompetitionBattleInfoItem(bool canReplay = true);

protected:
    void refresh() override;
    void replay() override { CompetitionManager::instance().onGetRankReportDataRequest(m_report.id()); }

private:
    const bool m_canReplay;
};

// The list of the fights in a match.
class CompetitionBattleInfoPanel : public Dialog {
public:
    struct Args {
        std::vector<msg::MSGReportSimple> reportList;
    };
    explicit CompetitionBattleInfoPanel(Args args = {});

protected:
    void initNode() override;

private:
    const Args m_args;
};

// The player's own fights in the preliminaries (海选), with a tab for each of the three rounds.
class CompetitionMyBattleInfoPanel : public Dialog, public CompetitionObserver {
public:
    explicit CompetitionMyBattleInfoPanel(Args = {}) { fileName = "GameScene/NodeUI/CompetitionMyBattleInfo"; }

protected:
    void initNode() override;
    void onGetRoleReportListData(const std::vector<msg::rolereport>& reports) override;

private:
    enum Tab {
        kFirstReport,
        kSecondReport,
        kThirstReport
    };
    void showTab(Tab tab);
    TabGroup<Tab> m_tabs;
    std::vector<msg::rolereport> m_reports;
};
