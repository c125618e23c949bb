/*
 * Lists challenges under three tabs: all of them, those in which the player attacked, and those in
 * which he defended. The panel holds the whole list in its arguments; each change of tab filters a
 * fresh copy and passes it to the rows. A row turns the attacker's figures in the message into the
 * player's point of view, and its video button opens the single fights of the challenge.
 */
#include "PeakArena/PeakContestReportPanel.h"

#include <algorithm>
#include <cstdlib>

#include "NodeView.h"
#include "PeakArena/PeakContestResultPanels.h"
#include "Player/GamePlayer.h"
#include "Report/ReportManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

REGISTER_DIALOG(PeakContestReportPanel, "PeakContest.PeakContestReportPanel");

namespace {

using Challenge = msg::MSGSuperCompeteReportList;

bool isPlayer(const msg::MSGSuperCompetePlayer& side) { return side.role_id() == GamePlayer::instance().getPlayerID(); }

class PeakContestReportItemView : public NodeView {
public:
    PeakContestReportItemView() { fileName = "MenuScene/NodeUI/PeakContestLogDetails"; }
    void setModel(const Challenge& challenge);

protected:
    void initNode() override;

private:
    void showSide(const char* group, const msg::MSGSuperCompetePlayer& side, int won, int lost);
    void showRank(int rise);
    // A copy, because the tap handler set in initNode reads the fights long after setModel has
    // returned.
    Challenge m_challenge;
};
REGISTER_VIEW(PeakContestReportItemView, "PeakContest.PeakContestReportItemView");

void PeakContestReportItemView::setModel(const Challenge& challenge) {
    m_challenge = challenge;
    const bool isAttacker = isPlayer(challenge.attack_player());
    // The result is the number of fights the attacker won, and the rest count as lost. With 3
    // fights and a result of 2, won is 2 and lost is 1; ahead is then 1 for an attacking player
    // and -1 for a defending one. If both numbers are equal, ahead is 0 and neither the winning
    // nor the losing ground and title are shown.
    const int won = challenge.res(), lost = challenge.report_list_size() - won;
    const int ahead = isAttacker ? won - lost : lost - won;
    for (const char* name : {"wonground", "wintitle"}) need(name).setVisible(ahead > 0);
    for (const char* name : {"lostground", "falsetitle"}) need(name).setVisible(ahead < 0);
    need<Label>("part").setString(Serialize::text(isAttacker ? "Report_attack" : "Report_defend"));
    need<Label>("time").setString(formatDate(Serialize::text("Report_time"), challenge.fight_time()));
    showSide("attacker", challenge.attack_player(), won, lost);
    // The numbers are swapped for the defender, so each side shows its own wins first: 2:1 for the
    // attacker becomes 1:2 here.
    showSide("defence", challenge.defence_player(), lost, won);
    // The message counts the places the attacker gained, so the sign is turned for a defending
    // player: a value of 5 becomes -5 and is shown as a fall.
    showRank(isAttacker ? challenge.up_rank_num() : -challenge.up_rank_num());
}

void PeakContestReportItemView::showSide(const char* group, const msg::MSGSuperCompetePlayer& side, int won, int lost) {
    const Node& view = need(group);
    auto& name = view.need<Label>("name");
    name.setString(side.name());
    name.setColorId(isPlayer(side) ? "G2" : "A0");
    view.need<Label>("legion").setString(side.group_name().empty() ? Serialize::text("Report_noLegion")
                                                                   : side.group_name());
    auto& score = view.need<Label>("score");
    score.setString(Serialize::fill("%d:%d", won, lost));
    score.setColorId(won > lost ? "A2" : "New3");
}

// A rise of 0 hides both arrows and the text. The direction lies in the choice of text and arrow,
// so the number itself is shown without its sign.
void PeakContestReportItemView::showRank(int rise) {
    need("jiantou").setVisible(rise > 0);
    need("jiantou2").setVisible(rise < 0);
    auto& text = need<Label>("paiming");
    text.setVisible(rise != 0);
    text.setColorId(rise > 0 ? "G2" : "R0");
    text.setString(Serialize::format(rise > 0 ? "Report_rankUp" : "Report_rankDown", std::abs(rise)));
}

void PeakContestReportItemView::initNode() {
    need("videotape").onTap([this] {
        const auto& fights = m_challenge.report_list();
        // The fights are handed to ReportManager before the dialog opens, so that a report can
        // later be found there by its id.
        for (const msg::MSGReportSimple& fight : fights) ReportManager::instance().addReport(fight);
        g_scene->openDialog<PeakContestBattleInfoPanel>({.reports = {fights.begin(), fights.end()}});
    });
}

}  // namespace

PeakContestReportPanel::PeakContestReportPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/ArenaReport";
}

void PeakContestReportPanel::initNode() {
    constexpr float kAround = 70, kRow = 144;
    // The size follows the number of all reports and not that of the current tab, so it stays the
    // same when the player changes tabs.
    fitToRows(*m_csNode, kAround, kRow, m_args.reportList.size());
    need("changbutton").setVisible(false);  // these reports have no unread mark
    // The names of the children are made from the enum values, so kJinGong belongs to "tab2".
    // Changing a value in the enum would look up another child.
    for (const int tab : {kAll, kJinGong, kFangShou}) m_tabs.addTabNode(tab, need("tab" + std::to_string(tab)));
    // The listener is set before the first selectTab, so that this selection already fills the
    // list.
    m_tabs.setOnCurrentTabChangedListener([this](int tab) { showTab(tab); });
    m_tabs.selectTab(kAll);
}

void PeakContestReportPanel::showTab(int tab) {
    std::vector<Challenge> shown;
    // The copy keeps the order of the reports. With kAll the second test is skipped; otherwise the
    // tab decides which side of the challenge must be the player.
    std::ranges::copy_if(m_args.reportList, std::back_inserter(shown), [tab](const Challenge& challenge) {
        return tab == kAll || isPlayer(tab == kJinGong ? challenge.attack_player() : challenge.defence_player());
    });
    // This must be read before the next line, which moves the list away.
    need("empty").setVisible(shown.empty());
    showRows<PeakContestReportItemView>(need("ScrollView"), std::move(shown));
    need<ScrollView>("ScrollView").scrollToTop();
}
