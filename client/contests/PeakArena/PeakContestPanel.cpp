/*
 * Draws the main dialog of the arena from the manager's state and turns taps into requests or
 * further dialogs. The panel never changes that state itself: a tap sends a request, the manager
 * stores the reply, and the notification makes the panel read everything again. A tick per second
 * keeps the pause, its price and the buttons of the lords current, since these change without any
 * message. The views of the lords are filled first and get their buttons afterwards, because the
 * highlighted target depends on the whole list.
 */
#include <algorithm>
#include <cstdint>
#include <string>

#include "Arena/ArenaManager.h"
#include "Arena/Challenged.h"
#include "Arena/PlacePlate.h"
#include "Base/SecondTick.h"
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Looks/PlayerPictures.h"
#include "PeakArena/PeakContestArrayPanel.h"
#include "PeakArena/PeakContestDefenseFightPanel.h"
#include "PeakArena/PeakContestDefensePanel.h"
#include "PeakArena/PeakContestLookInfoPanel.h"
#include "PeakArena/PeakContestManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "Vip/VipManager.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "proto/SuperCompete.pb.h"
#include "shared/account/VipConfig.h"
#include "shared/contests/PeakContestTables.h"

// The peak arena (巅峰竞技): the lords whom the player can challenge and the unclaimed rewards. Buttons open the
// defence, the rules, the ranking, the shop and the reports.

namespace {

// The price of ending the waiting time. 0 if there is none, or if the player must buy a challenge first.
int getPausePrice() {
    return peakArena().getChallengeTimes() > 0 ? ArenaManager::getCostForCd(peakArena().getChallengeCD()) : 0;
}

// Returns how many challenges the player can buy per day: the sum for all membership cards up to his highest one.
int getAllowance() {
    int allowance = 0;
    for (int level = 0; level <= VipManager::instance().getMaxMemberLevel(); ++level) {
        // A level without a row adds nothing. If the levels 0, 1 and 2 grant 1, 0 and 2 purchases,
        // a player with level 2 can buy 3.
        if (const auto card = VipConfig::find(level)) allowance += card->toparena_times;
    }
    return allowance;
}

// Checks the daily limit before it offers a price. With an allowance of 3, the third purchase is
// still possible at bought = 2, and at bought = 3 the player is turned away.
void buyChallenge() {
    const int bought = peakArena().getMyData().buy_times();
    if (bought >= getAllowance()) {
        // With the highest card no further purchases can be gained, so there is only a tip. Other
        // players are offered the way to the membership cards.
        if (VipManager::instance().getMaxMemberLevel() >= VipManager::kCards) {
            g_scene->showTipByKey("PeakContest_noPurchases");
            return;
        }
        g_scene->openDialog<ConfirmPanel>({.text = Serialize::text("vip_priv_warming_arena_times"),
                                           .okHandler = [] { g_scene->openDialog("Vip.VipPanel"); },
                                           .okBtnTxt = Serialize::text("PeakContest_go")});
        return;
    }
    // The price depends on how many challenges were already bought, so it has to be looked up for
    // each purchase.
    const TopArenaTimesConfig* price = stepOf(TopArenaTimesConfig::rows(), bought);
    GamePlayer::instance().costDiamond({.cost = price ? price->reset_cost : 0,
                                        .okHandler = [] { peakArena().reqBuyChallenge(); },
                                        .desc = Serialize::format("Arena_ArenaPanel_3", 1),
                                        .check = [] { return peakArena().getChallengeTimes() <= 0; }});
}

// The price falls due for the rest of the pause at this moment. The check calculates it again when
// it is called, because the pause may have ended in the meantime and there would be nothing left
// to pay for.
void clearPause() {
    GamePlayer::instance().costDiamond({.cost = getPausePrice(),
                                        .okHandler = [] { peakArena().reqCleanChallengeCD(); },
                                        .desc = Serialize::text("Arena_PlayerView_3"),
                                        .check = [] { return getPausePrice() > 0; }});
}

}  // namespace

// A lord whom the player can challenge. He stands on a rock. The better his rank, the higher the rock.
class PeakContestPlayerView : public NodeView {
public:
    PeakContestPlayerView() { fileName = "MenuScene/NodeUI/PeakContestItem"; }
    // Must be called before refreshButton is useful, since the panel finds the best target by
    // comparing the rank in this model.
    void setModel(const msg::msgsupercompete& player);
    // Updates the button when the waiting time or the best target has changed.
    void refreshButton(bool isBest);
    const msg::msgsupercompete& getModel() const { return m_player; }

protected:
    void initNode() override;

private:
    void challenge();
    msg::msgsupercompete m_player;
};
REGISTER_VIEW(PeakContestPlayerView, "PeakContest.PeakContestPlayerView");

void PeakContestPlayerView::initNode() {
    // Reads m_player only at the time of the tap, so the dialog shows the right lord even if the
    // view has been given another model since.
    need("stand.icon").onTap([this] { g_scene->openDialog<PeakContestLookInfoPanel>({.player = m_player}); });
}

void PeakContestPlayerView::setModel(const msg::msgsupercompete& player) {
    // Distances from the top: kFoot for the lowest stand, kStep less for each higher one, at least kTop.
    constexpr float kFoot = 161, kStep = 30, kTop = 41;
    // A copy, because the manager replaces its list with each reply while this view and its tap
    // handlers still need the lord.
    m_player = player;
    // Counts the lords with a worse rank, which means a greater number. This gives the position on
    // the stairs without the view knowing its index in the row.
    const auto below = std::ranges::count_if(peakArena().getMyData().challenge_member_list(),
                                             [&](const auto& other) { return other.rank_id() > player.rank_id(); });
    // The lowest lord gets 161, the next ones 131, 101, 71 and 41. A sixth would get 11 and is
    // kept at 41, so that he doesn't leave the top of the field.
    need("stand").setPlacement({.top = std::max(kTop, kFoot - kStep * static_cast<float>(below))});
    // Every second rock is mirrored, so neighbours don't look the same.
    need<Art>("stand.rock").setMirrored(below % 2 == 1);
    Challenged::show(*this, need("stand"),
                     {static_cast<int>(player.icon()), static_cast<int>(player.level()),
                      static_cast<int>(player.rank_id()), static_cast<int64_t>(player.power())},
                     peakArena().getMyData().power());
    need<Label>("name").setString(player.name());
    need<Label>("power").setString(std::to_string(player.power()));
}

void PeakContestPlayerView::refreshButton(bool isBest) {
    // The price is 0 in two cases: there is no pause, or no challenge is left. In the second case
    // the button still offers a fight, and the tap leads to buyChallenge.
    const int64_t price = getPausePrice();
    Challenged::showButton(need<Button>("fight"),
                           Serialize::text(price > 0 ? "PeakContest_clear" : "PeakContest_fight"), price, isBest);
    onTapIf(
        need<Button>("fight"),
        [] { return peakArena().isDefened() ? "" : Serialize::text("PeakContest_needsDefence"); },
        [this] { challenge(); });
}

// Decides anew at the time of the tap, because the text of the button can be up to one tick old.
// The pause comes first; getPausePrice is 0 without challenges, so a player who has none left buys
// a challenge before he pays for the pause.
void PeakContestPlayerView::challenge() {
    if (getPausePrice() > 0)
        clearPause();
    else if (peakArena().getChallengeTimes() <= 0)
        buyChallenge();
    else
        g_scene->openDialog<PeakContestDefenseFightPanel>({.player = m_player});
}

class PeakContestPanel : public Dialog, public PeakContestObserver {
public:
    explicit PeakContestPanel(Args = {}) { fileName = "MenuScene/NodeUI/PeakContest"; }

protected:
    void initNode() override;
    void setMyPeakContestData() override { refresh(); }
    void setChallenge() override { refreshPlayers(); }
    // Ignores the type, because the reply to a saved line-up brings new power and ranks for attack
    // and defence alike.
    void updateTroopData(TroopType) override { refresh(); }
    void updateChallengeNum() override { refresh(); }
    // The manager sends updateBoxData together with this notification, so handling one of them is
    // enough.
    void updateRewardEffect() override { refreshBoxes(); }
    void updateBoxRewardState() override { refreshBoxes(); }

private:
    void refresh();
    void refreshPlayers();
    void refreshBoxes();
    void refreshPause();
    void showRefreshButton();
    void everySecond();

    // Counts from 3 down to 0 in everySecond. It belongs to this panel, so a newly opened one
    // starts without a wait.
    int m_refreshPause = 0;  // seconds until the player can request other lords
    SecondTick m_tick{[this] { everySecond(); }};
};
REGISTER_DIALOG(PeakContestPanel, "PeakContest.PeakContestPanel");

// Registers as an observer before it sends the request, so the reply can't be missed. The panel is
// first drawn with the data that the manager already has, and again when the reply arrives.
void PeakContestPanel::initNode() {
    observe(peakArena());
    need("buy").onTap([] {
        // A challenge can only be bought when none is left. The same condition is checked again in
        // buyChallenge before the payment.
        if (peakArena().getChallengeTimes() > 0)
            g_scene->showTipByKey("Arena_ArenaPanel_2");
        else
            buyChallenge();
    });
    need("rankBox").onTap([this] { openDialog("PeakContest.PeakContestBoxPanel"); });
    need("fightBox").onTap([this] { openDialog("PeakContest.PeakContestChallengeBoxPanel"); });
    need("defence").onTap([this] {
        // Without any hero in the defence there is nothing to rearrange, so the player goes
        // straight to choosing heroes.
        if (peakArena().isDefened())
            openDialog<PeakContestDefensePanel>({});
        else
            openDialog<PeakContestArrayPanel>({});
    });
    need("refresh").onTap([this] {
        if (m_refreshPause > 0) return;
        // Set before the request, so further taps are ignored from now on. The button is redrawn
        // at once and shows the 3 without waiting for the next tick.
        m_refreshPause = 3;
        peakArena().reqUpdateChallenge();
        showRefreshButton();
    });
    need("rule").onTap([this] { openDialog("PeakContest.PeakContestRulePanel"); });
    for (const char* way : {"ranking", "champion"})
        need(way).onTap([this] { openDialog("PeakContest.PeakContestRankingPanel"); });
    need("shop").onTap([this] { openDialog("PeakContest.PeakContestShopPanel"); });
    // Opens nothing itself. The manager opens the dialog when the reports have arrived.
    need("report").onTap([] { peakArena().reqReportData(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("peakContest_Box_3"));
    refresh();
    peakArena().reqMyPeakContest();
}

void PeakContestPanel::refresh() {
    const msg::msgs13200& data = peakArena().getMyData();
    need<PlacePlate>("rank").showPlace(peakArena().getMyRank());
    // A power of 0 is shown as a text about the missing defence instead of a number.
    need<Label>("power").setString(data.power() > 0 ? std::to_string(data.power())
                                                    : Serialize::text("Arena_noDefence"));
    need<Label>("times").setString(std::to_string(peakArena().getChallengeTimes()));
    need<Label>("members").setString(std::to_string(data.group_num_on_rank()));
    const std::string first = peakArena().getFirstPlayer();
    // The line is rich text, so the player's name must be escaped. Otherwise characters in it
    // could be read as markup.
    need<Label>("champion.first")
        .setRichText(Serialize::format("PeakContest_first",
                                       first.empty() ? Serialize::text("PeakContest_vacant") : Label::escape(first)));
    refreshPlayers();
    refreshBoxes();
}

void PeakContestPanel::refreshPlayers() {
    const auto& list = peakArena().getMyData().challenge_member_list();
    std::vector players(list.begin(), list.end());
    // An empty list alone isn't enough: it is also empty before the first reply, but then the rank
    // is 0. Only the lord in first place sees the notice, and he has nobody to look for, so the
    // button for other lords is hidden.
    const bool isFirst = players.empty() && peakArena().getMyRank() == 1;
    need("alone").setVisible(isFirst);
    need("refresh").setVisible(!isFirst);
    // The rocks become higher from left to right.
    std::ranges::sort(players, std::greater(), &msg::msgsupercompete::rank_id);
    // If there are only few lords, they are centered.
    constexpr float kPlace = 157;
    Node& row = need("players");
    const Size field = row.getParent()->getContentSize();
    // With a field 600 wide, 3 lords give a row of 471, while 5 would need 785 and are limited to
    // 600.
    row.setContentSize({std::min(field.width, kPlace * static_cast<float>(players.size())), field.height});
    row.setPlacement({});
    showRows<PeakContestPlayerView>(row, std::move(players));
    // Has to follow showRows, because it sets the buttons of the views that were just filled.
    refreshPause();
}

// Runs with each tick and after each change of the lords. It only updates existing nodes, so the
// row isn't built again every second.
void PeakContestPanel::refreshPause() {
    const int64_t pause = peakArena().getChallengeCD();
    need("pause").setVisible(pause > 0);
    need<Label>("pause.pauseTime").setRichText(Serialize::format("PeakContest_pause", formatTime("H:M:S", pause)));

    // The best target is the lord with the best rank among those who are clearly weaker. Without a defence, there is no
    // such target, and the button that edits the defence is highlighted instead.
    const auto& data = peakArena().getMyData();
    const bool isReady = peakArena().isDefened();
    need<Button>("defence").setKind(isReady ? Button::Kind::Secondary : Button::Kind::Primary);
    // 0 means that no target has been found yet. If the lords have the ranks 12, 8 and 5 and only
    // the first two are clearly weaker, best becomes 12 and then 8.
    int best = 0;
    for (const auto& player : data.challenge_member_list()) {
        if (isReady && Challenged::isWeaker(player.power(), data.power()) && (best == 0 || player.rank_id() < best))
            best = player.rank_id();
    }
    auto& list = RankPageListLayer::in(need("players"), typeid(PeakContestPlayerView),
                                       [] { return create<PeakContestPlayerView>(); });
    for (auto* view : list.getAllViews<PeakContestPlayerView>())
        view->refreshButton(best > 0 && view->getModel().rank_id() == best);
}

// Asks the manager for the state of both boxes each time and remembers nothing, so it can be
// called after any change of the rewards.
void PeakContestPanel::refreshBoxes() {
    const auto show = [this](const char* box, int quality, bool isReady) {
        Node& place = need(box);
        place.need("glow").setVisible(isReady);
        place.need("hongdian").setVisible(isReady);
        place.need<Chest>("chest").show(quality, isReady ? Chest::State::Ready : Chest::State::Closed);
        place.need<Label>("name").setColorId(isReady ? "A2" : "A0");
    };
    show("rankBox", 6, peakArena().hasRankReward());
    show("fightBox", 4, peakArena().hasFightBoxReward());
}

void PeakContestPanel::showRefreshButton() {
    need<Button>("refresh").setString(m_refreshPause > 0 ? Serialize::format("PeakContest_othersIn", m_refreshPause)
                                                         : Serialize::text("PeakContest_others"));
}

void PeakContestPanel::everySecond() {
    // A tick can come while the panel has no node. The calls below look up child nodes, so they
    // must wait until it exists.
    if (!m_csNode) return;
    refreshPause();
    // Shows 3, 2 and 1, and at 0 the normal text returns. After that the button isn't redrawn
    // until the next request.
    if (m_refreshPause > 0) {
        --m_refreshPause;
        showRefreshButton();
    }
}
