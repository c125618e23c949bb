/*
 * Runs the main match dialog: it pages through the areas and starts matches alone or in a team.
 * m_area is the area on display, and ownArea() is the one that belongs to the player's tier. A
 * match can be started only when both are the same. Requests go to MatchManager, whose notices
 * bring the dialog back to the player's area or open BuildRoomPanel.
 */
#include "Match/MatchPanel.h"

#include "Elements/Marks.h"
#include "Match/BattleListPanel.h"
#include "Match/BuildRoomPanel.h"
#include "Match/MatchRankListPanel.h"
#include "Match/MatchSeasonPanel.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"

REGISTER_DIALOG(MatchPanel, "Match.MatchPanel");

namespace {
int ownArea() { return MatchTier::rowOf(MatchManager::instance().getRankLv()).matching_area; }
}  // namespace

void MatchPanel::initNode() {
    const auto onTap = [this](const char* node, std::function<void()> handler) {
        need(node).onTap(std::move(handler));
    };
    HelpTips::explainOnTap(need("help"), Serialize::text("match_help_2"));
    onTap("paihang", [] { g_scene->openDialog<MatchRankListPanel>(); });
    onTap("jilu", [] { g_scene->openDialog<MatchSeasonPanel>(); });
    onTap("zhanbao", [] { g_scene->openDialog<BattleListPanel>(); });
    onTap("area.left", [this] { showArea(m_area - 1); });
    onTap("area.right", [this] { showArea(m_area + 1); });
    onTap("junchen", [this] { fight(MatchRelationType::kJun); });
    onTap("tongmeng", [this] { fight(MatchRelationType::kAlly); });
    onTap("danren", [this] { fight(MatchRelationType::kSingle); });
    onTap("fanhui", [] { switchScene("World.WorldScene"); });
    refresh();
    observe(MatchManager::instance());
}

void MatchPanel::refresh() {
    const bool isFighting = GamePlayer::instance().isInWorld();
    // During a match, the button back to the world scene is visible and the one for a match alone
    // is hidden. Otherwise it is the other way round.
    need("fanhui").setVisible(isFighting);
    need("danren").setVisible(!isFighting);
    showArea(ownArea());
}

void MatchPanel::showArea(int id) {
    const auto row = MatchingAreaConfig::find(id);
    // An id without a row changes nothing, so m_area keeps the last area that was found.
    if (!row) return;
    m_area = id;
    Node& area = need("area");
    area.need<TextBadge>("name").setString(row->rank_name);
    area.need<Sprite>("picture").setImage("MenuScene/" + row->show_img + ".png");
    MatchTier::showBadge(area.need<Badge>("from.badge"), row->office_area.first);
    area.need<Label>("from.text")
        .setString(Serialize::format("Match_areaFrom", MatchTier::nameOf(row->office_area.first)));
    // The arrows step by one id, so paging relies on areas with consecutive ids. An arrow
    // disappears where the next id has no row.
    area.need("left").setVisible(MatchingAreaConfig::find(id - 1) != nullptr);
    area.need("right").setVisible(MatchingAreaConfig::find(id + 1) != nullptr);
    // In a foreign area the buttons only look disabled. Their taps still reach fight(), which
    // shows a tip with the reason.
    for (const char* button : {"junchen", "tongmeng", "danren"}) need<Button>(button).setEnabledLook(id == ownArea());
}

// ---------------------------------------------------------------- starting a match

void MatchPanel::fight(MatchRelationType relation) {
    MatchManager& match = MatchManager::instance();
    if (m_area != ownArea()) {
        g_scene->showTipByKey("Match_otherArea");
    } else if (!match.isInRoom()) {
        // For a team, the dialog opens later, when the manager calls onApplyTeamMatch().
        match.onApplyTeamMatchRequest(relation);
    } else if (relation == MatchRelationType::kSingle) {
        // A player in a team has to leave it before he can fight alone. This tap therefore only
        // requests the exit, with his own id as the target.
        match.onExitTeamMatchRequest(GamePlayer::instance().getPlayerID());
        Application::instance().input().clicks().renewButtons();  // the next click begins a match
    } else {
        // The team exists already, so its dialog opens without a request, whichever of the two
        // team buttons was tapped.
        onApplyTeamMatch();
    }
}

void MatchPanel::onApplyTeamMatch() { g_scene->openDialog<BuildRoomPanel>(); }
