#pragma once

#include <optional>

#include "Arena/ArenaManager.h"
#include "Arena/ArenaResultPanels.h"
#include "Base/SecondTick.h"
#include "Dialog.h"
#include "Report/ReportManager.h"

// The arena (竞技场): the player's rank, his defence and up to three lords whom he can challenge. Buttons open the
// rules, the shop, the ranking and the reports.
class ArenaPanel : public Dialog, public ArenaObserver, public ReportObserver {
public:
    struct Args {
        std::optional<ArenaRankUpReawrdPanel::Args> rankUp;  // a new best rank, shown in a dialog above the arena
    };
    explicit ArenaPanel(Args args = {});
    void onRefreshArenaInfo() override { refresh(); }
    void onRefreshChallengePlayer() override;
    void onSetCardList() override { refresh(); }
    void onBuyChallengeTimes() override { refresh(); }
    void onChallengeArena() override { refresh(); }
    void onClearChallenge() override { refreshPause(); }
    void onAddReport(const Report&) override { refreshReports(); }
    void onReportReaded(int64_t) override { refreshReports(); }
    void onGetArenaBattleReport(const std::vector<int64_t>& ids) override;

protected:
    void initNode() override;

private:
    void refresh();
    void refreshPlayers();
    void refreshPause();
    void refreshReports();
    void buyChallenges();

    const Args m_args;
    SecondTick m_tick{[this] {
        if (m_csNode) refreshPause();
    }};
};
