/*
 * Shows the seats of one team and lets the player apply to it, invite lords or kick members.
 * initNode() binds the taps once, and refresh() decides from the player's role and the state of
 * the war which buttons are visible. invite() and kickOut() test role and state again, since both
 * can change while the dialog is open. Applications and kicks go to EntrantManager, an invitation
 * goes as an event to the screen that owns the list of lords.
 */
#include "EmperorWar/KingWarTeamInfoPanel.h"

#include "EmperorWar/KingWarData.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

REGISTER_DIALOG(KingWarTeamInfoPanel, "LegionEntrant.KingWarTeamInfoPanel");

namespace {
bool isForming() { return emperorWar().getState() == KingWarBtnState::kSignUp; }
// Seats count from 0 in the code but from 1 in the layout: seat 0 is the node "seat1".
std::string seatName(size_t seat) { return "seat" + std::to_string(seat + 1); }
}  // namespace

void KingWarTeamInfoPanel::initNode() {
    for (size_t seat = 0; seat < KingWarTeamModel::kMaxMemberNum; ++seat) {
        Node& node = need(seatName(seat));
        node.need("empty.invite").onTap([this] { invite(); });
        // Captures the seat and not a member, because the members can change after initNode().
        // kickOut() finds out at the tap who sits there.
        node.need("role.kick").onTap([this, seat] { kickOut(seat); });
    }
    need("ok").onTap([this] { close(); });
    need("cancel").onTap([this] { close(); });
    need("apply").onTap([this] { apply(); });
}

void KingWarTeamInfoPanel::onEnter() {
    Dialog::onEnter();
    observe(EntrantManager::instance());
    refresh();
}

// Also refreshes for changes of other teams, because the player may have joined one and can't apply here any more.
void KingWarTeamInfoPanel::onKingWarTeamChange(int64_t) { refresh(); }

// Looks the team up by its id each time, so no pointer can go stale. If the team is gone,
// refresh() gets null and closes the dialog.
KingWarTeamModel* KingWarTeamInfoPanel::getTeam() const { return emperorWar().getTeam(m_teamId); }
// Leading some team isn't enough: the leader of another team must not get the buttons here.
bool KingWarTeamInfoPanel::isLeader() const {
    return emperorWar().isLeader() && emperorWar().getMyTeamId() == m_teamId;
}

void KingWarTeamInfoPanel::refresh() {
    const KingWarTeamModel* team = getTeam();
    if (!team) return close();
    const bool isApply = emperorWar().isCanApply(*team);
    need<Label>("title").setString(Serialize::text(isApply ? "KingWar_applyTitle" : "KingWar_teamTitle"));
    need("note").setVisible(isApply);
    need("cancel").setVisible(isApply);
    need("apply").setVisible(isApply);
    need("ok").setVisible(!isApply);
    const std::vector<KingWarRole>& members = team->getMemberList();
    // Visits all seats, not just the taken ones, so that a seat becomes empty again when a member
    // leaves. With two members, the seats from index 2 on get null.
    for (size_t seat = 0; seat < KingWarTeamModel::kMaxMemberNum; ++seat)
        refreshSeat(need(seatName(seat)), seat < members.size() ? &members[seat] : nullptr, isApply);
}

void KingWarTeamInfoPanel::refreshSeat(Node& seat, const KingWarRole* member, bool isApply) {
    seat.need("empty").setVisible(!member);
    seat.need("role").setVisible(member);
    seat.need("empty.invite").setVisible(isLeader() && isForming());
    if (!member) return;
    auto& card = seat.need<Sprite>("role.card");
    setPlayerFeltNodeResource(card, member->icon, member->name);
    card.setGray(!isApply && member->isOut);
    setPlayerEffectNodeTo(card, member->effect);
    seat.need<Label>("role.level").setString("Lv." + std::to_string(member->level));
    seat.need<Label>("role.name").setString(member->name);
    seat.need("role.leader").setVisible(member->id == getTeam()->getLeaderId());
    seat.need("role.kick").setVisible(isLeader() && isForming() && member->id != getTeam()->getLeaderId());
}

// ---------------------------------------------------------------- buttons

void KingWarTeamInfoPanel::apply() {
    if (GamePlayer::instance().isInMatchMap()) return g_scene->showTipByKey("KingWar_inMatch");
    EntrantManager::instance().onKingWarApplyTeamRequest(m_teamId);
    close();
}

void KingWarTeamInfoPanel::invite() {
    if (!isLeader()) return;
    if (!isForming()) return g_scene->showTipByKey("KingWar_noInvite");
    EventDispatcher::instance().dispatcher(king_war_show_invite_list);
    close();
}

void KingWarTeamInfoPanel::kickOut(size_t seat) {
    const KingWarTeamModel* team = getTeam();
    // The list may have become shorter since the button was shown, so the index is checked before
    // it is used.
    if (!isLeader() || seat >= team->getMemberList().size()) return;
    if (!isForming()) return g_scene->showTipByKey("KingWar_noKick");
    const KingWarRole& member = team->getMemberList()[seat];
    // The handler keeps the member's id. With the seat, it could remove somebody else if the list
    // changes before the player confirms.
    openDialog<CostConfirmPanel>(
        {.simple = Serialize::format("KingWar_askKick", Label::escape(member.name)),
         .okHandler = [id = member.id] { EntrantManager::instance().onKingWarKickOutTeamRequest(id); }});
}
