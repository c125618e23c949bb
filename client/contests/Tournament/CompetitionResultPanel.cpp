/*
 * Converts the list of results into rows for WarStandingsPanel, which reads them through
 * getRankData() and getMyRank(). Each new list replaces the stored rows and the player's own row
 * before refresh() draws them again. The player's row also decides whether the way to his battle
 * reports is visible.
 */
#include <optional>

#include "Player/OwnStanding.h"
#include "Standings/WarStandingsPanel.h"
#include "Tournament/CompetitionManager.h"
#include "proto/CrossServerBattle.pb.h"

// The standings of a zone after the preliminaries (海选结果).
class CompetitionResultPanel : public WarStandingsPanel, public CompetitionObserver {
public:
    explicit CompetitionResultPanel(Args = {})
        : WarStandingsPanel({.title = "Competition_preliminaries", .value = "Competition_score", .level = ""}) {
        fileName = "GameScene/NodeUI/CompetitionResult";
    }

protected:
    void initNode() override {
        observe(CompetitionManager::instance());
        WarStandingsPanel::initNode();
        showOwn();
        need("lookbg").onTap([] {
            // The dialog is opened before the request is sent, so it is there when the reply
            // arrives.
            g_scene->openDialog("Competition.CompetitionMyBattleInfoPanel");
            CompetitionManager::instance().onGetRoleReportInfoRequest();
        });
    }
    std::vector<WarStanding> getRankData() const override { return m_rows; }
    WarStanding getMyRank() const override { return m_own.value_or(ownStanding()); }

private:
    void onGetRankListData(const std::vector<msg::msgauditionroleinfo>& list) override {
        m_rows.clear();
        // Without this reset, a player who is missing from the new list would keep his place from
        // the previous one.
        m_own.reset();
        for (const msg::msgauditionroleinfo& role : list) {
            // The message is sorted with the best first, so the place follows from the position:
            // with no rows stored yet the place is 1, with four rows it is 5.
            const int place = static_cast<int>(m_rows.size()) + 1;
            m_rows.push_back(
                {.id = role.id(), .rank = place, .level = role.level(), .name = role.name(), .value = role.score()});
            if (role.id() == GamePlayer::instance().getPlayerID()) m_own = m_rows.back();
        }
        refresh();
        showOwn();
    }
    // Both nodes stay hidden until a list that contains the player has arrived.
    void showOwn() {
        for (const char* node : {"own", "lookbg"}) need(node).setVisible(m_own.has_value());
    }

    std::vector<WarStanding> m_rows;
    std::optional<WarStanding> m_own;
};
REGISTER_DIALOG(CompetitionResultPanel, "Competition.CompetitionResultPanel");
