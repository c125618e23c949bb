/*
 * Draws the arena's main screen: the saved defence, the challenges left, the pause and up to three
 * lords to challenge. The data come from ArenaManager and ReportManager, which the panel observes.
 * refresh leads to refreshPlayers and that to refreshPause, so the lords are set before their
 * buttons are. A tap on a lord's button leads through getRefusal to challenge, which either offers
 * to end the pause for diamonds or opens the line-up dialog, whose handler sends the challenge
 * through ArenaManager.
 */
#include "Arena/ArenaPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Arena/ArenaEmbattlePanel.h"
#include "Arena/ArenaPlayerInfoPanel.h"
#include "Arena/Challenged.h"
#include "Arena/PlacePlate.h"
#include "Campaign/GameStageManager.h"
#include "Hero/HeroManager.h"
#include "LineUp/ArenaHeroView.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Setting.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

ArenaManager& arena() { return ArenaManager::instance(); }

// Returns the fight power of the defence. Without a defence, returns the fight power of the line-up for the campaign.
int64_t getDefencePower() {
    const LineUp defence = arena().getDefence();
    return ArenaManager::powerOf(defence.empty() ? GameStageManager::instance().getEmbattleHero() : defence);
}

// Returns the remaining seconds of the pause that the player can end for diamonds. Without a challenge left, ending the
// pause would bring nothing, so the result is 0.
int64_t getPayablePause() { return arena().getLeftChallengeTimes() > 0 ? arena().getLeftChallengeCd() : 0; }

}  // namespace

// ---------------------------------------------------------------- other lords

// A lord whom the player can challenge. He stands on a rock. The better his rank, the higher the rock.
class ArenaPlayerView : public NodeView {
public:
    explicit ArenaPlayerView(int index = 1) : m_index(index) { fileName = "MenuScene/NodeUI/ArenaMainItem"; }
    void setModel(const BasePlayer* player);  // null: hides the lord
    void refreshButton(bool isBest);

protected:
    void initNode() override;

private:
    static std::string getRefusal();
    void challenge();
    // Place in the row, from 1. It sets the height and the mirroring of the rock.
    const int m_index;
    // A copy, because ArenaManager replaces its list with the next reply while the view and its
    // tap handlers live on.
    BasePlayer m_player;
};
REGISTER_VIEW(ArenaPlayerView, "Arena.ArenaPlayerView");

void ArenaPlayerView::initNode() {
    // Distance of the lowest stand from the top; height difference to the next stand.
    constexpr float kLowest = 132, kStep = 26;
    // The stands get tops of 132, 106 and 80 for the indices 1, 2 and 3, and a smaller top is
    // higher up.
    need("infonode.stand").setPlacement({.top = kLowest - kStep * static_cast<float>(m_index - 1)});
    need<Art>("infonode.stand.rock").setMirrored(m_index % 2 == 0);
    need<Art>("infonode.stand.ring").setArt({"duel-ring", "red"});
    // Reads m_player when tapped, so the handler set here once shows whichever lord setModel
    // stored last.
    need("infonode.stand.icon").onTap([this] { g_scene->openDialog<ArenaPlayerInfoPanel>({.player = m_player}); });
}

// For null the node is hidden and the rest is left as it was, so m_player still holds the former
// lord.
void ArenaPlayerView::setModel(const BasePlayer* player) {
    need("infonode").setVisible(player != nullptr);
    if (!player) return;
    m_player = *player;
    Challenged::show(need("infonode"), need("infonode.stand"),
                     {player->getIcon(), player->getLevel(), player->getRankIndex(), player->getPower()},
                     getDefencePower());
    need<Label>("infonode.name").setString(player->getName());
    need<Label>("infonode.rank").setString(MatchTier::nameOf(player->getRank()));
    need<Label>("infonode.fightnum").setString(std::to_string(player->getPower()));
}

void ArenaPlayerView::refreshButton(bool isBest) {
    // The price is rounded up per 30 seconds: a pause of 61 seconds costs 3. It is 0 when no pause
    // is payable, which also selects the plain challenge text.
    const int price = ArenaManager::getCostForCd(getPayablePause());
    Challenged::showButton(need<Button>("infonode.challenge"),
                           Serialize::text(price > 0 ? "Arena_clearCd" : "Arena_challenge"), price,
                           isBest && arena().hasDefendCards());
    onTapIf(need<Button>("infonode.challenge"), getRefusal, [this] { challenge(); });
}

// The order matters. A payable pause comes first, since the button then ends the pause and needs
// neither a defence nor a line-up. With no challenge left, getPayablePause is 0 even during a
// pause, so the checks below give the reason.
std::string ArenaPlayerView::getRefusal() {
    if (getPayablePause() > 0) return "";  // the button offers to end the waiting time
    if (!arena().hasDefendCards()) return Serialize::text("Arena_PlayerView_1");
    return arena().getLeftChallengeTimes() > 0 ? "" : Serialize::text("Arena_PlayerView_2");
}

void ArenaPlayerView::challenge() {
    // The cost is fixed at the tap, while check reads the pause again, so it turns false if the
    // pause runs out in the meantime.
    if (const int64_t pause = getPayablePause(); pause > 0) {
        return GamePlayer::instance().costDiamond({.cost = ArenaManager::getCostForCd(pause),
                                                   .okHandler = [] { arena().onClearChallengeCDRequest(); },
                                                   .desc = Serialize::text("Arena_PlayerView_3"),
                                                   .check = [] { return getPayablePause() > 0; }});
    }
    // The handler keeps its own copy of the lord: m_player may be replaced by a new list while the
    // line-up dialog is open, and the challenge must go to the lord who was tapped.
    g_scene->openDialog<ArenaEmbattlePanel>(
        {.isDefender = false, .player = m_player, .battleHandler = [player = m_player](const LineUp& lineUp) {
             arena().onChallengeArenaRequest(player, lineUp);
         }});
}

// ---------------------------------------------------------------- the arena

REGISTER_DIALOG(ArenaPanel, "Arena.ArenaPanel");

static constexpr int kPlayers = 3;

ArenaPanel::ArenaPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/ArenaMain"; }

void ArenaPanel::initNode() {
    constexpr float kCard = 64.f / 87;
    // The children must exist under the names card and view before refresh, which finds them by
    // paths such as hero1.card and player1.view.
    for (int i = 1; i <= kLineUpSize; ++i) {
        auto& card = need("hero" + std::to_string(i)).add(create<ArenaHeroView>());
        card.setName("card");
        card.setScale(kCard);
        card.setPlacement({});
    }
    for (int i = 1; i <= kPlayers; ++i) {
        auto& player = need("player" + std::to_string(i)).add(create<ArenaPlayerView>(i));
        player.setName("view");
        player.setPlacement({});
    }
    need("button1").onTap([this] { openDialog("Arena.ArenaHelpTipsPanel"); });
    need("button2").onTap([this] { openDialog("Store.StoreArenaPanel"); });
    need("button3").onTap([this] { openDialog("Arena.ArenaRankListPanel"); });
    need("button3").setVisible(!isAuditVersion());
    // This just asks for the reports; the dialog opens in onGetArenaBattleReport when their ids
    // arrive.
    need("button4").onTap([] { ReportManager::instance().onGetArenaBattleReportRequest(); });
    need("add").onTap([this] { buyChallenges(); });
    need("adjustment").onTap([this] { openDialog<ArenaEmbattlePanel>({}); });
    need("change").onTap([] { arena().onRefreshChallengePlayerRequest(); });
    observe(arena());
    observe(ReportManager::instance());
    refresh();
    refreshReports();
    // The lords already known are drawn first; the fresh list asked for here arrives later in
    // onRefreshChallengePlayer.
    arena().onRefreshChallengePlayerRequest(false);
    if (m_args.rankUp) addOpenCallBack([this] { openDialog<ArenaRankUpReawrdPanel>(*m_args.rankUp); });
}

void ArenaPanel::refresh() {
    const int place = arena().getRankIndex();
    need("rank").setVisible(place > 0);
    need("noin").setVisible(place <= 0);
    need<PlacePlate>("rank").showPlace(place);
    need<Label>("num").setString(std::to_string(arena().getLeftChallengeTimes()));
    const LineUp defence = arena().getDefence();
    for (int i = 1; i <= kLineUpSize; ++i) {
        const Hero* hero = HeroManager::instance().getHero(valueIn(defence, i));
        need<ArenaHeroView>("hero" + std::to_string(i) + ".card").setModel(ArenaHeroView::infoOf(hero));
    }
    // getDefencePower falls back to the campaign line-up, so without this check its power would be
    // shown as that of the defence.
    need<Label>("allfight")
        .setString(arena().hasDefendCards() ? std::to_string(getDefencePower()) : Serialize::text("Arena_noDefence"));
    // Without a defence, the button that edits it is highlighted as the next step.
    need<Button>("adjustment").setKind(arena().hasDefendCards() ? Button::Kind::Secondary : Button::Kind::Primary);
    refreshRedDot(need("adjustment"), hasBetterOnBench(defence));
    refreshPlayers();
}

void ArenaPanel::refreshPlayers() {
    const auto& players = arena().getChallengePlayers();
    // An empty list alone isn't enough, as it is also empty before the server has sent the first
    // one.
    const bool isFirst = players.empty() && arena().getRankIndex() == 1;
    need("alone").setVisible(isFirst);
    need("change").setVisible(!isFirst);
    // If there are fewer lords than places, they are centered.
    const int count = std::clamp(static_cast<int>(players.size()), 1, kPlayers);
    for (int i = 1; i <= kPlayers; ++i) {
        Node& place = need("player" + std::to_string(i));
        const float width = place.getContentSize().width, field = place.getParent()->getContentSize().width;
        // In a field 600 wide with places 150 wide, two lords start at (600 - 300) / 2 = 150 and
        // stand at 150 and 300. The clamp keeps count at 1 for an empty list.
        const float first = (field - width * static_cast<float>(count)) / 2;
        place.setPlacement({.left = first + width * static_cast<float>(i - 1), .top = 0});
        const auto index = static_cast<size_t>(i - 1);
        need<ArenaPlayerView>("player" + std::to_string(i) + ".view")
            .setModel(index < players.size() ? &players[index] : nullptr);
    }
    refreshPause();
}

void ArenaPanel::refreshPause() {
    const int64_t pause = arena().getLeftChallengeCd();
    need("pause").setVisible(pause > 0);
    need<Label>("pause.time").setRichText(Serialize::format("Arena_ArenaPanel_1", formatTime("M:S", pause)));

    // The best target is the lord with the best rank among those who are clearly weaker than the player.
    const auto& players = arena().getChallengePlayers();
    const int64_t power = getDefencePower();
    // 0 means that no target was found. If lords of ranks 40, 25 and 60 are listed and the one of
    // rank 25 isn't weaker, best becomes 40 and stays there.
    int best = 0;
    for (const BasePlayer& player : players) {
        if (Challenged::isWeaker(player.getPower(), power) && (best == 0 || player.getRankIndex() < best))
            best = player.getRankIndex();
    }
    for (size_t i = 0; i < std::min<size_t>(kPlayers, players.size()); ++i) {
        need<ArenaPlayerView>("player" + std::to_string(i + 1) + ".view")
            .refreshButton(best > 0 && players[i].getRankIndex() == best);
    }
}

void ArenaPanel::onRefreshChallengePlayer() {
    refreshPlayers();
    g_scene->showTipByKey("Arena_ArenaPanel_4");
}

void ArenaPanel::refreshReports() {
    const auto isNew = [](const Report& report) {
        return report.getType() == ReportType::kArena && report.isDefender() &&
               !ReportManager::instance().isRead(report.getId());
    };
    need("button4.hongdian").setVisible(!ReportManager::instance().getReportList(isNew).empty());
}

void ArenaPanel::onGetArenaBattleReport(const std::vector<int64_t>& ids) {
    openDialog("Report.ArenaReportPanel", {{"reportList", ids}});
}

// Buying is refused while challenges are left, and then when the allowed purchases are used up.
// The check tests the count again, because a reply can bring new challenges before the player
// agrees.
void ArenaPanel::buyChallenges() {
    if (arena().getLeftChallengeTimes() > 0) return g_scene->showTipByKey("Arena_ArenaPanel_2");
    if (!PrivilegeManager::instance().isPrivilegeNumEnough(Privilege::kArenaBuyTimes, arena().getBuyTimes(), true))
        return;
    GamePlayer::instance().costDiamond({.cost = arena().getCostForBuyChallengeTime(),
                                        .okHandler = [] { arena().onBuyChallengeTimesRequest(); },
                                        .desc = Serialize::format("Arena_ArenaPanel_3", ArenaManager::kBuyOnceTimesNum),
                                        .check = [] { return arena().getLeftChallengeTimes() == 0; }});
}
