#include <algorithm>
#include <utility>

#include "Match/InviteMatchPopPanel.h"
#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "WarWeek/EntrantManager.h"
#include "platform/Label.h"
#include "proto/Match.pb.h"

// The part of MatchManager that handles teams and the start of a match.

namespace {
constexpr int kInvitationTime = 10;  // seconds until the player can invite the same lord again
}  // namespace

void MatchManager::listenToTeams() {
    listenReply(&MatchManager::onApplyTeamMatchReply);
    listenReply(&MatchManager::onPrepareMatchReply);
    listenReply<msg::msgs11204>([this](const auto&) { beginMatch(); });
    listenReply(&MatchManager::onExitTeamMatchReply);
    listenReply(&MatchManager::onInviteFriendReply);
    listen(&MatchManager::onReponseTeamMatchReply);
    listen(&MatchManager::onInvitateMatchNotify);
    listen(&MatchManager::onRoomChangedNotify);
    listen(connect_lost, [this] {  // the replies that these variables wait for won't arrive any more
        m_wantedTeam.reset();
        m_isJoining = false;
        m_atOnce = 0;
    });
}

void MatchManager::applyTeam(const msg::msgs11200& reply) {
    const auto read = [](const auto& records) {
        std::vector<MatchInvite> people;
        for (const msg::msgrankinfo& record : records) people.emplace_back(record);
        return people;
    };
    m_invites = {{InviteType::kFriend, read(reply.friend_info_list())},
                 {InviteType::kGroup, read(reply.group_info_list())}};
    m_room.reset();
    takeRoom(reply.room());
    if (std::exchange(m_isJoining, false) && isInRoom()) g_scene->openDialog("Match.BuildRoomPanel");
    const auto wanted = std::exchange(m_wantedTeam, std::nullopt);
    if (!wanted) return;
    if (isInRoom())
        notifyObservers(&MatchObserver::onApplyTeamMatch);
    else
        apply(*wanted);
}

void MatchManager::takeRoom(const msg::msgroominfo& info) {
    if (m_room)
        m_room->updateInfo(info);
    else if (MatchRoom room(info); room.getMainRole())
        m_room = std::move(room);
}

void MatchManager::leaveRoom() {
    m_room.reset();
    m_invited.clear();
    notifyObservers(&MatchObserver::onRoomChanged);
}

std::vector<MatchInvite> MatchManager::getCanInviteList(InviteType type) const {
    std::vector<MatchInvite> people = valueIn(m_invites, type);
    std::erase_if(people, [](const MatchInvite& one) { return one.id == GamePlayer::instance().getPlayerID(); });
    // Those who can be invited come first. In both groups, players come before computer-controlled lords, whose ids are
    // lower.
    std::ranges::sort(people, {}, [this](const MatchInvite& one) { return std::pair(!canInvite(one), -one.id); });
    return people;
}

bool MatchManager::canInvite(const MatchInvite& one) const {
    const MatchRoom* room = getRoom();
    return room && room->getMatchType() == one.matchType && !room->getRole(one.id) && one.state == InviteState::kOnline;
}

int64_t MatchManager::getInviteLeftTime(int64_t id) const {
    return std::max<int64_t>(0, valueIn(m_invited, id) - serverTime());
}

// ---------------------------------------------------------------- starting a match

void MatchManager::onApplyTeamMatchRequest(MatchRelationType relation) {
    if (relation == MatchRelationType::kSingle) return apply(relation);
    // Requests the current list of friends first. The reply also shows whether the player is already in a team.
    m_wantedTeam = relation;
    Socket::instance().sendAndLock(msg::msgc11200());
}
void MatchManager::apply(MatchRelationType relation) {
    Socket::instance().sendAndLock<msg::msgc11201>(
        [&](auto& request) { request.set_relation_type(static_cast<int>(relation)); });
}
void MatchManager::onApplyTeamMatchReply(const msg::msgs11201& reply) {
    if (static_cast<MatchRelationType>(reply.relation_type()) == MatchRelationType::kSingle)
        onPrepareMatchRequest(true);
    else
        notifyObservers(&MatchObserver::onApplyTeamMatch);
}

void MatchManager::onPrepareMatchRequest(bool isReady) {
    Socket::instance().send<msg::msgc11203>([&](auto& request) { request.set_is_ready(isReady); });
}
void MatchManager::onPrepareMatchReply(const msg::msgs11203& reply) {
    // Members of a team get the change with a push. Without a team, the match starts immediately.
    if (static_cast<MatchRelationType>(reply.relation_type()) == MatchRelationType::kSingle) onMatchBattleRequest();
}

void MatchManager::onMatchBattleRequest() { Socket::instance().send(msg::msgc11204()); }
void MatchManager::beginMatch() {
    leaveRoom();
    m_collectsNewBoxes = true;
    g_scene->closeAllDialog();
    switchScene("World.WorldScene");
}

// ---------------------------------------------------------------- invitations

void MatchManager::onInviteFriendRequest(int64_t id) {
    if (!m_room) return;
    Socket::instance().sendAndLock<msg::msgc11209>([&](auto& request) {
        request.add_friend_id_list(id);
        request.set_relation_type(static_cast<int>(m_room->getRelationType()));
    });
}
void MatchManager::onInviteFriendReply(const msg::msgs11209& reply) {
    for (const int64_t id : reply.friend_id_list()) {
        m_invited[id] = serverTime() + kInvitationTime;
        notifyObservers(&MatchObserver::onInviteFriend, id);
    }
}

void MatchManager::onInvitateMatchNotify(const msg::msgs11205& push) {
    constexpr int kStands = 30;  // seconds for which the invitation can wait for the home screen without dialogs
    m_invitation = std::make_shared<const msg::msgs11205>(push);
    m_invitationEnd = serverTime() + kStands;
    PopDialogManager::instance().addPopDialog({.name = "Match.InviteMatchPopPanel",
                                               .func = [] { return MatchManager::instance().openInvitation(); },
                                               .level = DialogLevel::kSecLevel,
                                               .scenes = {"MenuScene"},  // not during a fight
                                               .onlyone = true,
                                               .bCheck = true});
}

// The invitation may have waited until the player returned to the home screen or closed other dialogs. So this function
// checks whether he can still accept it.
Dialog* MatchManager::openInvitation() {
    const auto invitation = std::exchange(m_invitation, nullptr);
    const bool isFree =
        !isInRoom() && !GamePlayer::instance().isInWorld() && !EntrantManager::instance().isJoinKingWar();
    if (!invitation || !isFree || serverTime() >= m_invitationEnd) return nullptr;
    const MatchRoom room(invitation->friend_room_info());
    const RoomRole* owner = room.getOwner();
    if (!owner) return nullptr;
    return &g_scene->openDialog<InviteMatchPopPanel>(
        {.role = *owner, .relation = static_cast<MatchRelationType>(invitation->relation_type())});
}

void MatchManager::onReponseTeamMatchRequest(int64_t inviterId, bool isAgreed) {
    m_answered = {inviterId, isAgreed};
    msg::msgc11202 request;
    request.set_friend_id(inviterId);
    request.set_agree(isAgreed);
    if (isAgreed)
        Socket::instance().sendAndLock(request);
    else  // without blocking touches, because the client also refuses by itself when the time for the answer is over
        Socket::instance().send(request);
}
// Called when somebody whom the player has invited refuses.
void MatchManager::onRefusal(int64_t id) {
    m_invited.erase(id);
    for (const auto& [type, people] : m_invites) {
        const MatchInvite* one = findIn(people, id, &MatchInvite::id);
        if (!one) continue;
        g_scene->showMoneyTips(Serialize::format("Match_refused", Label::escape(one->name)));
        break;
    }
    notifyObservers(&MatchObserver::onInviteFriend, id);
}

void MatchManager::onReponseTeamMatchReply(const msg::msgs11202& reply) {
    const bool isOwnAnswer = reply.friend_id() == m_answered.first;  // two friends may have invited each other
    if (isInRoom() && !isOwnAnswer && !reply.agree() && m_invited.contains(reply.friend_id()))
        return onRefusal(reply.friend_id());
    constexpr int kInTeamAlready = 11204;
    const bool isIn = !isRefused(reply) || reply.err_code() == kInTeamAlready;
    // If the server refuses the answer, its reply contains only the error code. So the stored answer is used.
    const auto [inviterId, isAgreed] = std::exchange(m_answered, {});
    notifyObservers(&MatchObserver::onReponseTeamMatch, reply.has_friend_id() ? reply.friend_id() : inviterId);
    if (!isIn || !(reply.has_agree() ? reply.agree() : isAgreed)) return;
    m_isJoining = true;
    Socket::instance().sendAndLock(msg::msgc11200());  // requests the team and the current list of friends
}

// ---------------------------------------------------------------- members

void MatchManager::onRoomChangedNotify(const msg::msgs11208& push) {
    takeRoom(push.room());
    notifyObservers(&MatchObserver::onRoomChanged);
}

void MatchManager::onExitTeamMatchRequest(int64_t targetId) {
    Socket::instance().sendAndLock<msg::msgc11206>([&](auto& request) { request.set_target_id(targetId); });
}
void MatchManager::onExitTeamMatchReply(const msg::msgs11206& reply) {
    if (!m_room) return;
    // The observers are notified before leaveRoom(), because they read the names of the members.
    const bool isDissolved = reply.target_id() == m_room->getOwnerId();
    if (isDissolved)
        notifyObservers(&MatchObserver::onDissolveTeam);
    else
        notifyObservers(&MatchObserver::onExitTeamBattle, reply.target_id(), reply.source_id());
    if (!isDissolved && reply.target_id() != GamePlayer::instance().getPlayerID()) return;
    leaveRoom();
}

void MatchManager::onChangeRoomOwnerRequest(int64_t targetId) {
    Socket::instance().sendAndLock<msg::msgc11210>([&](auto& request) { request.set_target_id(targetId); });
}
