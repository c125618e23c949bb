/*
 * Fills the row of one fight from its battle report. setModel() keeps the report and calls
 * refresh(), which decides the winner and gives showSide() opposite flags for the two sides. The
 * buttons read the kept report when they are tapped, so they act on the one that was set last.
 */
#include "PeakArena/PeakContestBattleInfoListView.h"

#include "LineUp/PeakContestTeamRow.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Report/ReportManager.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"

REGISTER_VIEW(PeakContestBattleInfoListView, "PeakContest.PeakContestBattleInfoListView");

// Returns the heroes of a side. The side's beast (神兽) is also in the list of fighters and is left out.
static PeakContestTeamRow::Infos heroesOf(const msg::msgfightplayer& side) {
    PeakContestTeamRow::Infos heroes;
    for (const msg::MSGFightCardResult& card : side.card_list()) {
        if (card.fight_card_type() == 1) continue;
        const auto heroId = static_cast<int>(card.card_type());
        // An id without a row in HeroConfig becomes 0 but keeps its entry, so the following heroes
        // don't move up.
        heroes.push_back(
            {.star = static_cast<int>(card.star_level()), .heroId = HeroConfig::find(heroId) ? heroId : 0});
    }
    return heroes;
}

void PeakContestBattleInfoListView::setModel(const msg::MSGReportSimple& report, int index) {
    m_report = report;
    need<Label>("title").setString(
        Serialize::format("PeakFight_round", Serialize::text("PeakFight_" + std::to_string(index))));
    // Virtual, so a derived row draws its own content from here. It reads m_report, which must be
    // set before.
    refresh();
}

void PeakContestBattleInfoListView::initNode() {
    need("replay").onTap([this] { replay(); });
    need("share").onTap([this] { ReportManager::instance().share(m_report.id()); });
}

void PeakContestBattleInfoListView::replay() {
    ReportManager::instance().onGetReportDetailRequest(m_report.id());
    ReportManager::instance().setIsRead(m_report.id());
}

// A draw counts as a victory of the defender.
void PeakContestBattleInfoListView::refresh() {
    const bool isAttackerWinner = static_cast<BattleResult>(m_report.state()) == BattleResult::kAttackerVictory;
    showSide("attacker", m_report.attack(), isAttackerWinner);
    showSide("defence", m_report.defence(), !isAttackerWinner);
}

// Both groups have children of the same names, so each lookup goes through `view` and not through
// the whole row.
void PeakContestBattleInfoListView::showSide(const char* group, const msg::msgfightplayer& side, bool isWon) {
    constexpr float kBeaten = 140, kLine = 246, kGap = 10;
    const Node& view = need(group);
    for (const char* name : {"wonground", "victory"}) view.need(name).setVisible(isWon);
    for (const char* name : {"lostground", "defeat"}) view.need(name).setVisible(!isWon);
    setPlayerIconNodeImage(view.need<Sprite>("icon"), static_cast<int>(side.icon()), side.name());
    view.need<Label>("level").setString(std::to_string(side.level()));
    auto& name = view.need<Label>("name");
    name.setString(side.name());
    name.setColorId(side.id() == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
    showSoldiers(view, "men", "bar", side.force_num_result(), side.force_num_init());
    Label::Style style = name.getStyle();
    // The name gets what the soldiers' text leaves of the line, so showSoldiers() has to run
    // first. If that text is 60 wide, the name may take 246 - 10 - 60 = 176.
    style.maxWidth = kLine - kGap - view.need("men").getContentSize().width;
    name.setStyle(style);
    auto& heroes = view.need<PeakContestTeamRow>("troop.heroes");
    heroes.show(heroesOf(side));
    // Pale heroes mean that no soldiers remain. This doesn't depend on isWon: a side that lost
    // with soldiers left stays opaque.
    heroes.setOpacity(side.force_num_result() > 0 ? 255 : kBeaten);
}
