/*
 * Draws the seats of a team and the rows of the invitation list, and passes taps on to
 * MatchManager as requests. A seat reads its member from the current room at each refresh. An
 * invitation row keeps a copy of its friend and checks it against the room and the waiting time at
 * each refresh.
 */
#include "Match/RoomViews.h"

#include <nlohmann/json.hpp>

#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

std::string matchTeamName(MatchRelationType relation) {
    return Serialize::text(relation == MatchRelationType::kAlly ? "Match_allyTeam" : "Match_lordTeam");
}
// Relations other than kAlly count as a lord's team, kSingle included.
int matchTeamSeats(MatchRelationType relation) { return relation == MatchRelationType::kAlly ? 2 : 3; }

// ---------------------------------------------------------------- seats

void RoomRoleView::refresh() {
    const MatchRoom* room = MatchManager::instance().getRoom();
    const auto seat = static_cast<size_t>(m_seat);
    // Seats count from 1. With two members, seat 2 shows index 1 and seat 3 is empty, as is each
    // seat without a room. The pointer leads into the room's own list, which updateInfo()
    // replaces, so it must not be kept beyond this call.
    const RoomRole* role = room && seat <= room->getRoleList().size() ? &room->getRoleList()[seat - 1] : nullptr;
    need("empty").setVisible(!role);
    need("role").setVisible(role);
    if (!role) return;

    auto& card = need<Sprite>("role.card");
    setPlayerFeltNodeResource(card, role->icon, role->name);
    // The handler copies the id, because the role may be gone by the time of the tap.
    card.onTap([id = role->id] { g_scene->openDialog("RoleInfoPanel", {{"id", id}}); });
    need<Label>("role.level").setString("Lv." + std::to_string(role->level));
    MatchTier::show(need("role"), role->rankLv);

    const int64_t self = GamePlayer::instance().getPlayerID();
    const bool isOwner = role->id == room->getOwnerId(), isLord = role->id == room->getMasterId();
    need("role.own").setVisible(role->id == self);
    need("role.marks.owner").setVisible(isOwner);
    need("role.marks.lord").setVisible(isLord);
    need("role.ready").setVisible(role->isReady);

    // Only the owner sees these buttons. He can't remove himself, and he can pass on the role of
    // lord only in a kJun team, to a member who doesn't have it yet.
    const bool isMine = room->getOwnerId() == self;
    Node &kick = need("role.kick"), &give = need("role.give");
    kick.setVisible(isMine && !isOwner);
    kick.onTap([id = role->id] { MatchManager::instance().onExitTeamMatchRequest(id); });
    kick.setCareful();
    give.setVisible(isMine && !isLord && room->getRelationType() == MatchRelationType::kJun);
    give.onTap([id = role->id] { MatchManager::instance().onChangeRoomOwnerRequest(id); });
}

// ---------------------------------------------------------------- invitations

void InviteView::initNode() {
    // The id is read at the time of the tap, so the handler stays correct after setModel() has put
    // another friend in this row.
    need("invite").onTap([this] { MatchManager::instance().onInviteFriendRequest(m_invite.id); });
    need("icon").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_invite.id}}); });
}

void InviteView::setModel(const MatchInvite& invite) {
    // A copy, because the timer in refresh() needs the data after this call.
    m_invite = invite;
    setPlayerIconNodeImage(need<Sprite>("icon"), invite.icon, invite.name);
    need("icon").setOpacity(invite.state == InviteState::kOffline ? 128 : 255);
    need<Label>("name").setString(invite.name);
    need<Label>("level").setString("Lv." + std::to_string(invite.level) + "  " + MatchTier::nameOf(invite.rankLv));
    refresh();
}

void InviteView::refresh() {
    const MatchManager& match = MatchManager::instance();
    const MatchRoom* room = match.getRoom();
    const bool isThere = room && room->getRole(m_invite.id);
    // A friend who has already joined has no countdown, even if the wait after his invitation
    // isn't over.
    const int64_t left = isThere ? 0 : match.getInviteLeftTime(m_invite.id);
    const bool canInvite = left == 0 && match.canInvite(m_invite);
    need("invite").setVisible(canInvite);
    auto& state = need<Label>("state");
    state.setVisible(!canInvite);
    state.setColorId(left > 0 ? "A2" : m_invite.state == InviteState::kInMap ? "New11" : "Gray");
    // The order decides which reason is shown: the countdown, then membership, then the friend's
    // state. The last text remains for a friend who is online but whom canInvite() refuses.
    state.setString(left > 0                                  ? Serialize::format("Match_seconds", left)
                    : isThere                                 ? Serialize::text("Match_isThere")
                    : m_invite.state == InviteState::kInMap   ? Serialize::text("Match_inMap")
                    : m_invite.state == InviteState::kOffline ? Serialize::text("friend_offline")
                                                              : Serialize::text("Match_otherLevel"));
    // Each refresh schedules the next one a second later, until the countdown reaches 0 and the
    // button can return.
    if (left > 0) setTimer(1, [this] { refresh(); }, "left");
}
