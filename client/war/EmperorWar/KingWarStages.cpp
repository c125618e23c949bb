/*
 * Fills the screens for the stages of the emperor war: a reward at the start, the list of teams
 * during registration, preparation and fights, and the winners at the end. The preparation and
 * fight screens build on the registration screen: their refresh() first runs the shared one and
 * then changes the visibility of some nodes, so this order matters. The data comes from
 * emperorWar(), while taps become requests to EntrantManager, whose notifications lead back to
 * refresh().
 */
#include "EmperorWar/KingWarStages.h"

#include <algorithm>

#include "EmperorWar/KingWarData.h"
#include "EmperorWar/KingWarTeamInfoPanel.h"
#include "EmperorWar/KingWarTeamItemView.h"
#include "Invite/InviteListNode.h"
#include "Item/ItemRow.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/war/EntrantTables.h"

namespace {

// Offers lords who are online, except the player. A lord who is already in a team stays in the
// list and gets a status text instead of the empty string.
std::shared_ptr<InviteListNode> makeInviteList() {
    return create<InviteListNode>(InviteListNode::Info{
        .onInvite = [](int64_t id) { EntrantManager::instance().onKingWarInviteTeamRequest(id); },
        .onSelector =
            [](const InviteLord& lord) { return lord.isOnline && lord.id != GamePlayer::instance().getPlayerID(); },
        // Members of the legion are sorted by post, and friends by level.
        .onSort =
            [](const InviteLord& a, const InviteLord& b) {
                // Tuples compare from left to right. The level counts only for lords without a
                // title: level 90 gives -90 and so comes before level 80 with -80. Legion members
                // have 0 there, so the id decides between members with the same title.
                const auto place = [](const InviteLord& lord) {
                    const bool isFriend = lord.title == FamilyTitle::kNone;
                    return std::tuple(lord.title, isFriend ? -lord.level : 0, lord.id);
                };
                return place(a) < place(b);
            },
        .getStatus =
            [](const InviteLord& lord) {
                return emperorWar().isFree(lord.id) ? std::string() : Serialize::text("KingWar_inTeam");
            }});
}

}  // namespace

void KingWarBeforeNode::initNode() {
    const auto& rows = LegionMapKingRuleRewardConfig::rows();
    const auto first = std::ranges::find_if(rows, [](const auto& row) { return row.master; });
    if (first != rows.end())
        need<ItemRow>("rewards").show(RewardList(first->reward_list.begin(), first->reward_list.end()));
}

// ---------------------------------------------------------------- the teams

void KingWarSignUpNode::initNode() {
    // Must come first: refresh() and the tap handler use m_invites without a null check.
    m_invites = &add(makeInviteList(), 1);
    need<Label>("timeCaption").setString(Serialize::text(getTimeText()));
    need("invite").onTap([this] { m_invites->runOpenAni(); });
    need("enter").onTap([] { EntrantManager::instance().onKingWarEnterRequest(); });
}

void KingWarSignUpNode::refreshNode() {
    WarStageNode::refreshNode();
    listen(king_war_show_invite_list, [this] { m_invites->runOpenAni(); });
}

void KingWarSignUpNode::refresh() {
    const bool isLeader = emperorWar().isLeader();
    need("applications").setVisible(isLeader);
    need("invite").setVisible(isLeader);
    // Tests isLeader first, because getMyTeam() is null for a player without a team.
    const bool hasRoom = isLeader && emperorWar().getMyTeam()->isHasPos();
    need<Button>("invite").setKind(hasRoom ? Button::Kind::Primary : Button::Kind::Secondary);
    // Hidden by default; KingWarFightNode::refresh() decides about both nodes after this method
    // has run.
    need("enter").setVisible(false);
    need("status").setVisible(false);
    refreshRedDot(need("applications"), EntrantManager::instance().isKingWarApplyRedDot());
    showRows<KingWarTeamItemView>(need("teams"), emperorWar().getTeamList());
    m_invites->reload();
}

void KingWarPrepareNode::refresh() {
    // Shows both buttons to leaders, so they have to be hidden again after each call.
    KingWarSignUpNode::refresh();
    need("applications").setVisible(false);
    need("invite").setVisible(false);
}

void KingWarFightNode::refresh() {
    KingWarSignUpNode::refresh();
    for (const char* name : {"applications", "invite", "ranking"}) need(name).setVisible(false);
    const KingWarTeamModel* team = emperorWar().getMyTeam();
    // Without a team, isOut is false and the status reads "KingWar_fighting". Only a player in a
    // team that isn't out gets "enter" instead of a status.
    const bool isOut = team && (team->getIsOut() || team->isSelfOut());
    need("enter").setVisible(team && !isOut);
    need("status").setVisible(!team || isOut);
    need<Label>("status").setString(Serialize::text(isOut ? "KingWar_out" : "KingWar_fighting"));
    need<Label>("status").setColorId(isOut ? "R0" : "A0");
}

// ---------------------------------------------------------------- the winners

void KingWarResultNode::refresh() {
    std::vector<WarWinner> winners;
    for (const KingWarResult& team : emperorWar().getResultRank())
        winners.push_back(
            {team.leaderId, team.name, Serialize::fill("%s-%s", team.name, team.getAreaName()), team.icon});
    showWinners(winners);
}
