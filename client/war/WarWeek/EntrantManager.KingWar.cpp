/*
 * Carries the emperor war's share of the manager: requests go out, and replies and pushes are
 * written to KingWarData before observers hear of them. Observers get no data except a team id, so
 * the store has to be updated first. Changes that can affect the applications red dot also
 * dispatch king_war_change, which makes the dot run its check again. The queries at the end derive
 * their answers from the same store and its current phase.
 */
#include "WarWeek/EntrantManager.h"
#include "EmperorWar/KingWarData.h"
#include "Invite/InviteManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "WarMap/GameMapManager.h"
#include "proto/KingWarSignUp.pb.h"

// The check runs through the singleton, so the dot keeps no state of its own and depends on
// king_war_change being dispatched after the data has changed.
static const RedDot applicationsDot({
    .node = "sceneUI.huodong.huangdizhan",
    .events = {king_war_change},
    .check = [] { return EntrantManager::instance().isKingWarApplyRedDot(); },
});

void EntrantManager::listenKingWar() {
    // listen() also delivers replies that contain an error code. The info reply needs this,
    // because one of its codes carries a meaning of its own.
    listen(&EntrantManager::onKingWarInfoReply);
    listenReply(&EntrantManager::onKingWarResultNotify);
    listenReply(&EntrantManager::onKingWarApplyTeamReply);
    listenReply(&EntrantManager::onKingWarDisposeApplyReply);
    listen(&EntrantManager::onKingWarInviteTeamPushNotify);
    listenReply(&EntrantManager::onKingWarAgreeInviteReply);
    listenReply(&EntrantManager::onKingWarKickOutTeamReply);
    listenReply(&EntrantManager::onKingWarEnterReply);
}

// ---------------------------------------------------------------- requests

void EntrantManager::onKingWarInfoRequest() { Socket::instance().send(msg::msgc13520()); }

void EntrantManager::onKingWarApplyTeamRequest(int64_t teamId) {
    // Marks the team at once, without waiting for the reply, so that observers notified below
    // already see the application and its time. An unknown team is skipped here, but the request
    // is still sent.
    if (KingWarTeamModel* team = getKingWarData().getTeam(teamId)) {
        team->setIsApply(true);
        team->setLastApplyTime(serverTime());
    }
    Socket::instance().sendAndLock<msg::msgc13522>([=](auto& request) { request.set_team_id(teamId); });
    notifyObservers(&EntrantObserver::onKingWarApplyTeamRequest, teamId);
}

void EntrantManager::onKingWarDisposeApplyRequest(int64_t roleId, bool agree) {
    Socket::instance().sendAndLock<msg::msgc13523>([=](auto& request) {
        request.set_role_id(roleId);
        request.set_agree(agree);
    });
}

void EntrantManager::onKingWarInviteTeamRequest(int64_t roleId) {
    Socket::instance().sendAndLock<msg::msgc13524>([=](auto& request) { request.set_firend_id(roleId); });
}

void EntrantManager::onKingWarAgreeInviteRequest(int64_t teamId) {
    Socket::instance().sendAndLock<msg::msgc13526>([=](auto& request) { request.set_team_id(teamId); });
}

void EntrantManager::onKingWarKickOutTeamRequest(int64_t roleId) {
    Socket::instance().sendAndLock<msg::msgc13527>([=](auto& request) { request.set_role_id(roleId); });
}

void EntrantManager::onKingWarEnterRequest() { Socket::instance().sendAndLock(msg::msgc13528()); }

// ---------------------------------------------------------------- messages of the server

void EntrantManager::onKingWarInfoReply(const msg::msgs13520& reply) {
    constexpr int kNoTeams = 13518;
    // Tested before isRefused(), since this code is handled as a state of the data. Another error
    // leaves the data as it was. Observers and the red dot are told in each of the three cases.
    if (reply.err_code() == kNoTeams)
        getKingWarData().handlerKingWarErrCode13518();
    else if (!isRefused(reply))
        getKingWarData().handlerKingWarInfoMsg(reply);
    notifyObservers(&EntrantObserver::onKingWarInfoReply);
    EventDispatcher::instance().dispatcher(king_war_change);
}

void EntrantManager::onKingWarResultNotify(const msg::msgs13521& push) {
    getKingWarData().handlerKingWarResultMsg(push);
    notifyObservers(&EntrantObserver::onKingWarResultNotify);
}

void EntrantManager::onKingWarApplyTeamReply(const msg::msgs13522& reply) {
    getKingWarData().handlerKingWarApplyTeamMsg(reply);
}

void EntrantManager::onKingWarDisposeApplyReply(const msg::msgs13523& reply) {
    getKingWarData().handlerKingWarDisposeApplyMsg(reply);
    notifyObservers(&EntrantObserver::onKingWarDisposeApplyReply);
    EventDispatcher::instance().dispatcher(king_war_change);
}

void EntrantManager::onKingWarInviteTeamPushNotify(const msg::msgs13525& push) {
    const KingWarTeamModel team(push.teaminfo());
    const KingWarRole* leader = team.getLeaderInfo();
    // Drops the invitation if the team has no leader to show or the player isn't free. A player
    // who is alone in his team still counts as free.
    if (!leader || !getKingWarData().isFree()) return;
    // Reads the phase when called, not when the push arrives. The invitation can outlive the
    // registration, so both callbacks below ask again.
    const auto isForming = [this] { return getKingWarData().getState() == KingWarBtnState::kSignUp; };
    InviteManager::instance().addInvite(
        {.invitation = {.name = leader->name,
                        .level = leader->level,
                        .icon = leader->icon,
                        .rankLv = leader->rankLv,
                        .inviteText = Serialize::text("KingWar_invitation")},
         .onCheck = [=,
                     this] { return isForming() && getKingWarData().isFree() && !GamePlayer::instance().isInWorld(); },
         .onSure =
             [=, this, id = team.getId()] {
                 if (isForming())
                     onKingWarAgreeInviteRequest(id);
                 else
                     g_scene->showTipByKey("KingWar_formed");
             }});
}

void EntrantManager::onKingWarAgreeInviteReply(const msg::msgs13526& reply) {
    getKingWarData().handlerKingWarAgreeInviteMsg(reply);
    notifyObservers(&EntrantObserver::onKingWarTeamChange, reply.teaminfo().team_id());
    // Joining a team can change whether the player leads one and which applications he sees, so
    // the red dot is checked again.
    EventDispatcher::instance().dispatcher(king_war_change);
}

void EntrantManager::onKingWarKickOutTeamReply(const msg::msgs13527& reply) {
    getKingWarData().handlerKingWarKickOutTeamMsg(reply);
    notifyObservers(&EntrantObserver::onKingWarTeamChange, reply.teaminfo().team_id());
}

// The content of the reply isn't needed; its arrival is what opens the map.
void EntrantManager::onKingWarEnterReply(const msg::msgs13528&) { GameMapManager::instance().enterEmperorMap(); }

// ---------------------------------------------------------------- queries

bool EntrantManager::isKingWarApplyRedDot() {
    KingWarData& data = getKingWarData();
    // The order matters: the team is dereferenced only after isLeader() has returned true, which
    // therefore must imply that there is a team.
    return data.getState() == KingWarBtnState::kSignUp && data.isLeader() &&
           !data.getMyTeam()->getRequestList().empty();
}

bool EntrantManager::isJoinKingWar() {
    KingWarData& data = getKingWarData();
    const KingWarTeamModel* team = data.getMyTeam();
    if (!team) return false;
    switch (data.getState()) {
        // Until the fights begin, a player who is alone in his team can still enter ranked matches.
        case KingWarBtnState::kSignUp:
        case KingWarBtnState::kPrepare: return !data.isFree();
        // During the fight, the player is bound until he or his team is out or a result ranking
        // exists. Being alone in the team no longer frees him.
        case KingWarBtnState::kFight: return !team->isSelfOut() && !team->getIsOut() && data.getResultRank().empty();
        default: return false;
    }
}
