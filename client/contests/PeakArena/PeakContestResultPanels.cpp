/*
 * Fills the dialogs that follow a challenge: the list of its fights, the won and lost results, and
 * the player's best rank. Each dialog keeps the data it was opened with and fills its layout once
 * in initNode. Leaving the victory dialog may open the one for the best rank, built from the same
 * reply. The two result dialogs share showRewards, and the two that show a rank share showLord.
 */
#include "PeakArena/PeakContestResultPanels.h"

#include "Arena/PlacePlate.h"
#include "Figures/Moment.h"
#include "Item/ItemRow.h"
#include "Looks/PlayerPictures.h"
#include "PeakArena/PeakContestBattleInfoListView.h"
#include "Player/GamePlayer.h"
#include "Report/Report.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(PeakContestBattleInfoPanel, "PeakContest.PeakContestBattleInfoPanel");
REGISTER_DIALOG(PeakContestVictoryPanel, "PeakContest.PeakContestVictoryPanel");
REGISTER_DIALOG(PeakContestEndPanel, "PeakContest.PeakContestEndPanel");
REGISTER_DIALOG(PeakContestArenarulePanel, "PeakContest.PeakContestArenarulePanel");

// ---------------------------------------------------------------- the fights

PeakContestBattleInfoPanel::PeakContestBattleInfoPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/PeakContestBattleInfo";
}

void PeakContestBattleInfoPanel::initNode() {
    showRows<PeakContestBattleInfoListView>(need("list"), m_args.reports);
    // The names below are read from the first fight, which an empty list does not have. In that
    // case the labels are left untouched.
    if (m_args.reports.empty()) return;
    int won = 0;
    // Each comparison adds 1 or 0. Any state other than kAttackerVictory counts for the defender,
    // so three fights with two attacker victories give "2 : 1".
    for (const msg::MSGReportSimple& fight : m_args.reports)
        won += static_cast<BattleResult>(fight.state()) == BattleResult::kAttackerVictory;
    const auto showName = [this](const char* label, const msg::msgfightplayer& side) {
        need<Label>(label).setString(side.name());
        need<Label>(label).setColorId(side.id() == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
    };
    // The sides are the same throughout a challenge, so the first fight gives the names for all of
    // them. The score below puts the attacker's wins first.
    showName("attacker", m_args.reports.front().attack());
    showName("defence", m_args.reports.front().defence());
    need<Label>("score").setString(Serialize::fill("%d : %d", won, static_cast<int>(m_args.reports.size()) - won));
}

// ---------------------------------------------------------------- the result

namespace {

// Shows only the first three rewards. The layouts are made for three.
void showRewards(ItemRow& row, const msg::msgs13205& reply) {
    constexpr size_t kMax = 3;
    RewardList rewards = rewardsOf(reply.reward_list());
    // Without the test above, resize would also lengthen a shorter list and add empty rewards: two
    // rewards would become three.
    if (rewards.size() > kMax) rewards.resize(kMax);
    row.show(rewards);
}

}  // namespace

// The view must have all three children. Figure and level are those of the player at this moment;
// only the place is chosen by the caller, which is the new rank after a victory and the best rank
// in PeakContestArenarulePanel.
void showLord(const Node& view, int place) {
    const GamePlayer& lord = GamePlayer::instance();
    setPlayerFigure(view.need<Sprite>("icon"), lord.getIcon());
    view.need<Label>("level").setString(std::to_string(lord.getLevel()));
    view.need<PlacePlate>("rank").showPlace(place);
}

PeakContestVictoryPanel::PeakContestVictoryPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/PeakContestVictory";
    isAnnouncement = true;
}

void PeakContestVictoryPanel::initNode() {
    showLord(*m_csNode, m_args.reply.rank());
    showRewards(need<ItemRow>("reward"), m_args.reply);
    bringRewards(need("reward"));
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { leave(); });
    Audio::playEffect("TopArenaWin.mp3");
}

void PeakContestVictoryPanel::leave() {
    const msg::msgs13205& reply = m_args.reply;
    close();
    // A reply without a gain in rank ends here, and no second dialog follows.
    if (reply.up_rank_num() <= 0) return;
    // The amount of diamonds is taken from the first entry of the gold list. An empty list has no
    // entry 0, so 0 is passed on, and the next dialog then shows its "none" child instead of a
    // reward.
    g_scene->openDialog<PeakContestArenarulePanel>(
        {.maxRank = reply.max_rank(),
         .offsetRank = reply.up_rank_num(),
         .diamond = reply.gold_list().empty() ? 0 : reply.gold_list(0).num()});
}

PeakContestEndPanel::PeakContestEndPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/PeakContestEnd";
    isAnnouncement = true;
}

void PeakContestEndPanel::initNode() {
    need<Label>("lord").setString(Text::getChar(GamePlayer::instance().getRoleName(), 1));
    showRewards(need<ItemRow>("reward"), m_args.reply);
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { close(); });
    Audio::playEffect("TopArenaLose.mp3");
}

PeakContestArenarulePanel::PeakContestArenarulePanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/TopArenarule";
    isAnnouncement = true;
}

void PeakContestArenarulePanel::initNode() {
    showLord(*m_csNode, m_args.maxRank);
    need<Label>("maxRank").setString(std::to_string(m_args.maxRank));
    need<Label>("offsetRank").setString(Serialize::format("PeakFight_gained", m_args.offsetRank));
    // "diamond" and "none" exclude each other: an amount above 0 shows the first, and anything
    // else shows the second and leaves the item row unfilled.
    need("diamond").setVisible(m_args.diamond > 0);
    if (m_args.diamond > 0) need<ItemRow>("diamond").show({{ItemId::kDiamond, m_args.diamond}});
    bringRewards(need("diamond"));
    need("none").setVisible(m_args.diamond <= 0);
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { close(); });
}
