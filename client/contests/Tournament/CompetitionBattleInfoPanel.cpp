/*
 * Shows single fights of the tournament as rows, either for one knockout match with its total
 * score or for the player's rounds in the preliminaries. Both dialogs use the same row class,
 * whose flag decides between a replay button and the number of rounds. The winner is derived from
 * each report, with a rule for draws that the rows and the total score share. The player is moved
 * to the left wherever he takes part, so code here must keep apart who attacked and who stands on
 * which side.
 */
#include "Tournament/CompetitionBattleInfoPanel.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/battle/BattleUtil.h"

REGISTER_DIALOG(CompetitionBattleInfoPanel, "Competition.CompetitionBattleInfoPanel");
REGISTER_DIALOG(CompetitionMyBattleInfoPanel, "Competition.CompetitionMyBattleInfoPanel");

namespace {

// The division is done in double, as integers would give 0 for every incomplete share. A side that
// began without soldiers counts as 0, which also avoids dividing by zero.
double shareLeft(const msg::msgfightplayer& side) {
    const auto all = static_cast<double>(side.force_num_init());
    return all > 0 ? static_cast<double>(side.force_num_result()) / all : 0;
}

// In a draw, the side that has kept the larger share of its soldiers wins. If the shares are equal, the attacker wins.
bool isAttackerWinner(const msg::MSGReportSimple& report) {
    const auto result = static_cast<BattleResult>(report.state());
    // In a draw, 300 of 1000 soldiers (0.3) lose against 200 of 500 (0.4), although 300 is the
    // larger number.
    return result == BattleResult::kDogfall ? shareLeft(report.attack()) >= shareLeft(report.defence())
                                            : result == BattleResult::kAttackerVictory;
}

bool isPlayer(const msg::msgfightplayer& side) { return side.id() == GamePlayer::instance().getPlayerID(); }

}  // namespace

CompetitionBattleInfoItem::CompetitionBattleInfoItem(bool canReplay) : m_canReplay(canReplay) {
    fileName = "GameScene/NodeUI/CompetitionBattleInfoItem";
}

// A report without a result stands for a bye: everything but its notice is hidden and the rest is
// skipped. Each visibility is set in both directions, so a row can change from a bye to a fight.
void CompetitionBattleInfoItem::refresh() {
    const bool isBye = static_cast<BattleResult>(m_report.state()) == BattleResult::kNone;
    need("share").setVisible(false);
    need("replay").setVisible(m_canReplay && !isBye);
    need("swords").setVisible(m_canReplay && !isBye);
    need("turns").setVisible(!m_canReplay && !isBye);
    need("bye").setVisible(isBye);
    for (const char* side : {"attacker", "defence"}) need(side).setVisible(!isBye);
    if (isBye) return;
    need<Label>("turns.count").setString(std::to_string(m_report.roundcount()));
    // The node "attacker" is the left side and "defence" the right one. Swapping changes only the
    // node; each lord keeps his own result. If the player defends and wins, "attacker" shows him
    // as the winner.
    const bool isAttackerWon = isAttackerWinner(m_report), isSwapped = isPlayer(m_report.defence());
    showSide(isSwapped ? "defence" : "attacker", m_report.attack(), isAttackerWon);
    showSide(isSwapped ? "attacker" : "defence", m_report.defence(), !isAttackerWon);
}

// ---------------------------------------------------------------- the fights of a match

CompetitionBattleInfoPanel::CompetitionBattleInfoPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/PeakContestBattleInfo";
}

void CompetitionBattleInfoPanel::initNode() {
    // Comes before the check for an empty list, so the list is set up in that case too. The header
    // needs a first fight to take the names from.
    showRows<CompetitionBattleInfoItem>(need("list"), m_args.reportList, true);
    if (m_args.reportList.empty()) return;
    const msg::MSGReportSimple& first = m_args.reportList.front();
    const bool isSwapped = isPlayer(first.defence());
    const msg::msgfightplayer &left = isSwapped ? first.defence() : first.attack(),
                              &right = isSwapped ? first.attack() : first.defence();
    int won = 0, lost = 0;
    for (const msg::MSGReportSimple& fight : m_args.reportList) {
        if (static_cast<BattleResult>(fight.state()) == BattleResult::kNone) continue;
        // Counts by the lord's id and not by his role, so the score stays right if the lords take
        // turns attacking. Byes count for neither side. Three wins and two defeats of the left
        // lord give "3 : 2".
        const int64_t winner = isAttackerWinner(fight) ? fight.attack().id() : fight.defence().id();
        ++(winner == left.id() ? won : lost);
    }
    need<Label>("attacker").setString(left.name());
    need<Label>("attacker").setColorId(isPlayer(left) ? "G2" : "A0");
    need<Label>("defence").setString(right.name());
    need<Label>("score").setString(Serialize::fill("%d : %d", won, lost));
}

// ---------------------------------------------------------------- the player's fights in the preliminaries

void CompetitionMyBattleInfoPanel::initNode() {
    observe(CompetitionManager::instance());
    // The tabs count from 0, like the reports, but their nodes are named from "tab1".
    for (const Tab tab : {kFirstReport, kSecondReport, kThirstReport})
        m_tabs.addTabNode(tab, need("tab" + std::to_string(tab + 1)));
    m_tabs.setOnCurrentTabChangedListener([this](Tab tab) {
        showTab(tab);
        need<ScrollView>("list").scrollToTop();
    });
    m_tabs.selectTab(kFirstReport);
}

// Keeps the reports, because changing the tab reads them again without a request. The open tab is
// redrawn at once.
void CompetitionMyBattleInfoPanel::onGetRoleReportListData(const std::vector<msg::rolereport>& reports) {
    m_reports = reports;
    showTab(m_tabs.getCurrentTabKey().value_or(kFirstReport));
}

void CompetitionMyBattleInfoPanel::showTab(Tab tab) {
    std::vector<msg::MSGReportSimple> fights;
    // A round without a report gives an empty list. This also covers the time before the first
    // reports arrive.
    if (const auto index = static_cast<size_t>(tab); index < m_reports.size())
        fights.assign(m_reports[index].report_list().begin(), m_reports[index].report_list().end());
    showRows<CompetitionBattleInfoItem>(need("list"), std::move(fights), false);
}
