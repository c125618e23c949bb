/*
 * Shows a list of ranked players, with a separate row for the player himself. When it opens, the
 * panel starts observing PeakContestManager, builds the own row from data the client already
 * holds, and asks for the ranking. UpdateRankData then fills the list from the players it is
 * given. Both places use the same row view, which keeps a copy of its message so that a later tap
 * can open the player's details.
 */
#include "Dialog.h"
#include "Elements/Rows.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "PeakArena/PeakContestLookInfoPanel.h"
#include "PeakArena/PeakContestManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The first fifty places of the peak arena (巅峰排行). The player's own rank is shown below them.
class PeakContestRankingPanel : public Dialog, public PeakContestObserver {
public:
    PeakContestRankingPanel() { fileName = "MenuScene/NodeUI/PeakContestRanking"; }
    void UpdateRankData(const std::vector<msg::msgsupercompete>& players) override;

protected:
    void initNode() override;
};
REGISTER_DIALOG(PeakContestRankingPanel, "PeakContest.PeakContestRankingPanel");

namespace {

class PeakContestRankingItemView : public NodeView {
public:
    PeakContestRankingItemView() { fileName = "MenuScene/NodeUI/PeakContestRankingList"; }
    void setModel(const msg::msgsupercompete& player);
    void showMine(const msg::msgsupercompete& player);

protected:
    void initNode() override;

private:
    msg::msgsupercompete m_player;
};
REGISTER_VIEW(PeakContestRankingItemView, "PeakContest.PeakContestRankingItemView");

void PeakContestRankingItemView::setModel(const msg::msgsupercompete& player) {
    m_player = player;
    const bool isMine = player.role_id() == GamePlayer::instance().getPlayerID();
    need<RankRow>("bg").setPlace(player.rank_id(), isMine);
    need<Label>("name").setString(player.name());
    need<Label>("name").setColorId(isMine ? "G2" : "A0");
    need<Label>("level").setString(Serialize::format("PeakBoard_level", player.level()));
    // A power of 0 or less is not shown as a number; the row says Arena_noDefence instead.
    need<Label>("power").setString(player.power() > 0 ? Serialize::format("PeakBoard_power", player.power())
                                                      : Serialize::text("Arena_noDefence"));
    setPlayerIconNodeImage(need<Sprite>("icon"), player.icon(), player.name());
    setPlayerEffectNodeTo(need("icon"), player.effect());
}

// Reuses setModel and then turns the row into the own row. initNode must have run before this,
// because it sets the touch that is removed here; in the other order the own row would react to
// taps.
void PeakContestRankingItemView::showMine(const msg::msgsupercompete& player) {
    setModel(player);
    need("more").setVisible(false);
    need("mine").setVisible(true);
    need("bg").removeTouch();
}

void PeakContestRankingItemView::initNode() {
    // The handler reads m_player when the tap ends, so one handler serves whatever setModel stored
    // last. An entry with role id 0 has no player to look at and only gives a tip.
    const auto look = [this](const Touch&) {
        if (m_player.role_id() == 0) return g_scene->showTipByKey("PeakBoard_npc");
        g_scene->openDialog<PeakContestLookInfoPanel>({.player = m_player});
    };
    need("bg").setTouch({.onEnded = look, .isScale = false});
}

// Packs the player's own data into the message type that the ranking uses, so that the same row
// view can draw it. Rank and power come from the contest manager, the rest from GamePlayer.
msg::msgsupercompete ownPlace() {
    const GamePlayer& lord = GamePlayer::instance();
    const PeakContestManager& contest = PeakContestManager::instance();
    msg::msgsupercompete own;
    own.set_role_id(lord.getPlayerID());
    own.set_rank_id(contest.getMyRank());
    own.set_name(lord.getRoleName());
    own.set_icon(lord.getIcon());
    own.set_effect(lord.getEffect());
    own.set_level(lord.getLevel());
    own.set_power(contest.getMyData().power());
    return own;
}

}  // namespace

void PeakContestRankingPanel::initNode() {
    // Observing comes before the request below, so that the panel is already registered when the
    // answer arrives.
    observe(PeakContestManager::instance());
    auto& own = need("own").add(create<PeakContestRankingItemView>());
    own.setPlacement({});
    own.showMine(ownPlace());
    UpdateRankData({});
    PeakContestManager::instance().reqSeeRankData();
}

void PeakContestRankingPanel::UpdateRankData(const std::vector<msg::msgsupercompete>& players) {
    showRows<PeakContestRankingItemView>(need("tray.list"), players);
}
