/*
 * Keeps the player's rooms, line-ups and fights in step with the server and tells the observers
 * what has changed. Most requests only send a message, and the state changes when the reply or
 * push arrives, through applyTeam() for a room and leaveTeam() for its end. The drill ground and
 * the towers use different messages but share these methods. A fight waits in m_fights until
 * loadCacheBattle() moves it to m_watched, where it stays while its report is loaded and replayed,
 * until showResult() hands out the result.
 */
#include "DrillGround/WarfareManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "Chat/ChatManager.h"
#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Fight.pb.h"
#include "proto/TeamFight.pb.h"

namespace {

// Values of op_type in msgc13701, which serves both purposes. onTowerRoomReply() compares the
// op_type of the reply with them.
enum class TowerRequest {
    kCreate = 1,
    kJoin
};
enum class TowerLeave {
    kExit = 1,
    kSendAway
};

bool isMe(int64_t roleId) { return roleId == GamePlayer::instance().getPlayerID(); }

// Used both for a line-up that is brought along automatically into a room and for one that the
// player sets himself.
msg::msgc13703 lineUpRequest(const WarfareTeam& towerRoom, const LineUp& lineUp) {
    constexpr int kSet = 1;
    msg::msgc13703 request;
    request.set_team_id(towerRoom.id);
    request.set_op_type(kSet);
    *request.mutable_card_ids() = cardsOf(lineUp);
    return request;
}

}  // namespace

WarfareManager::WarfareManager() : m_replay([this](const auto&) { showResult(); }) {
    listenReply(&WarfareManager::onCreateReply);
    listenReply<msg::msgs12502>([this](const auto& reply) { onJoined(WarfareTeam(reply.team_info())); });
    // This reply names no lord, so it is taken as the player's own state.
    listenReply<msg::msgs12503>([this](const auto& reply) {
        setReady(TeamType::kWarTeam, GamePlayer::instance().getPlayerID(), reply.is_ready());
    });
    listenReply(&WarfareManager::onFightReply<msg::msgs12504>);
    listenReply<msg::msgs12520>([this](const auto& reply) {
        if (!reply.report_id_list().empty()) onFightReply(reply);  // empty: the player hasn't missed any fight
    });
    listen(&WarfareManager::onReportReply);
    listen<msg::msgs12505>([this](const auto& push) { applyTeam(WarfareTeam(push.team_info())); });
    listen<msg::msgs12508>([this](const auto& reply) {
        // The refusal is tested here because the observers must also hear of a failure. The stored
        // line-up then stays as it was.
        const bool success = !isRefused(reply);
        if (success) m_lineUps[TeamType::kWarTeam] = lineUpOf(reply.card_list());
        notifyObservers(&WarfareObserver::onWarEmbattleHeros, TeamType::kWarTeam, success);
    });
    listen<msg::msgs12511>([this](const auto&) { leaveTeam(TeamType::kWarTeam); });
    listenReply<msg::msgs12512>([this](const auto& reply) {
        const std::vector<WarfareTeam> teams(reply.team_list().begin(), reply.team_list().end());
        notifyObservers(&WarfareObserver::onGetTeamList, teams);
    });
    listenReply<msg::msgs12514>([this](const auto&) { leaveTeam(TeamType::kWarTeam); });
    listen<msg::msgs12515>([this](const auto& reply) {
        // Starts a new set, so lords of an earlier list disappear. From here on canInvite() goes
        // by the list, and after an empty list it is false for everybody.
        m_canInvite.emplace();
        for (const msg::msgfriendinfo& lord : reply.friend_list()) m_canInvite->insert(lord.friend_id());
        notifyObservers(&WarfareObserver::onGetInviteFriendList);
    });
    // The room in which the player was when he left the game.
    listen<msg::msgs12516>([this](const auto& reply) {
        if (reply.team().team_id() > 0) applyTeam(WarfareTeam(reply.team()));
    });
    listen(init_data_finish, [this] {
        // Gives up a report that was still awaited. As long as m_awaited isn't 0,
        // loadCacheBattle() returns at once and no further fight could be shown.
        m_awaited = 0;
        for (const auto& [type, team] : m_teams) bringLineUp(team);  // the player's heroes are known now
        // These two requests bring back the room in which the player still is and the fight that
        // he has missed.
        Socket::instance().send(msg::msgc12516());
        Socket::instance().send(msg::msgc12520());
    });

    listenReply(&WarfareManager::onTowerRoomReply);
    // Unlike msgs12503, this reply names the room and the lord, so it can also report the
    // readiness of another member.
    listenReply<msg::msgs13702>([this](const auto& reply) {
        if (const WarfareTeam* team = findTeam(reply.team_id()))
            setReady(team->type, reply.role_id(), reply.is_ready());
    });
    listen(&WarfareManager::onEmbattleTowerReply);
    listenReply(&WarfareManager::onExitTowerReply);
    listenReply(&WarfareManager::onTowerFightReply);
    listenReply<msg::msgs13707>([this](const auto& reply) {
        WarfareTeam* team = findTeam(reply.team_id());
        // Only the automatic start is stored in the room. Replies about other settings change
        // nothing here.
        if (!team || reply.cfg_type() != static_cast<int>(TeamOperateType::kAutoStarGame)) return;
        team->isAutoJoin = reply.is_open();
        notifyObservers(&WarfareObserver::onTeamAttrChange);
    });
    listen<msg::msgs13709>([this](const auto& push) { applyTeam(WarfareTeam(push.team_info())); });
}

// ---------------------------------------------------------------- the player's room

bool WarfareManager::hasTeam(TeamType type) const {
    // The id is tested too, because createMyTeam() stores a room without giving it an id. Only a
    // positive id stands for a room that the server knows.
    const WarfareTeam* team = getMyTeam(type);
    return team && team->id > 0;
}

// hasTeam() has to come first, since getMyTeam() can return null.
bool WarfareManager::isTeamLeader(TeamType type) const { return hasTeam(type) && isMe(getMyTeam(type)->ownerId); }

// If a lord is in several rooms with the player, the first one in the order of TeamType decides.
// Readiness and power in the result then belong to that room.
const WarfareRole* WarfareManager::getRole(int64_t roleId) const {
    for (const auto& [type, team] : m_teams) {
        if (const WarfareRole* role = team.getRole(roleId)) return role;
    }
    return nullptr;
}

WarfareTeam* WarfareManager::findTeam(int64_t teamId) {
    // Skips the room of the drill ground, because only messages of the towers identify a room by its id alone.
    for (auto& [type, team] : m_teams) {
        if (type != TeamType::kWarTeam && team.id == teamId) return &team;
    }
    return nullptr;
}

const WarfareTeam& WarfareManager::createMyTeam(TeamType type, bool isReady) {
    const GamePlayer& player = GamePlayer::instance();
    WarfareRole self;
    self.id = player.getPlayerID();
    self.name = player.getRoleName();
    self.icon = player.getIcon();
    self.level = player.getLevel();
    self.isReady = isReady;
    WarfareTeam& team = m_teams[type];
    // Resets the entry in place, so that neither the id nor the members of an earlier room remain.
    // The player becomes owner and only member.
    team = WarfareTeam();
    team.type = type;
    team.ownerId = self.id;
    team.roles = {self};
    return team;
}

void WarfareManager::onCreateTeamRequest(int copyId, int copyLevel, TeamType type) {
    // For a tower, `copyId` is sent as def_team_id, and `copyLevel` isn't sent at all.
    if (type != TeamType::kWarTeam) {
        return Socket::instance().sendAndLock<msg::msgc13701>([&](auto& request) {
            request.set_op_type(static_cast<int>(TowerRequest::kCreate));
            request.set_team_type(static_cast<int>(type));
            request.set_def_team_id(copyId);
        });
    }
    Socket::instance().sendAndLock<msg::msgc12501>([&](auto& request) {
        request.set_copy_id(copyId);
        request.set_copy_level(copyLevel);
    });
}
void WarfareManager::onCreateReply(const msg::msgs12501& reply) { onCreated(WarfareTeam(reply.team_info())); }

void WarfareManager::onJoinTeamRequest(int64_t teamId, TeamType type) {
    if (type == TeamType::kWarTeam)
        return Socket::instance().sendAndLock<msg::msgc12502>([&](auto& request) { request.set_team_id(teamId); });
    Socket::instance().sendAndLock<msg::msgc13701>([&](auto& request) {
        request.set_op_type(static_cast<int>(TowerRequest::kJoin));
        request.set_team_type(static_cast<int>(type));
        request.set_team_id(teamId);
    });
}
void WarfareManager::onGetTeamListRequest(int copyId) {
    Socket::instance().send<msg::msgc12512>([&](auto& request) { request.set_copy_id(copyId); });
}
void WarfareManager::onQuickJoinRequest(int copyId) {
    Socket::instance().sendAndLock<msg::msgc12513>([&](auto& request) { request.set_copy_id(copyId); });
}
void WarfareManager::onTowerRoomReply(const msg::msgs13701& reply) {
    // Only the first room of the list is used. An empty list leaves the current room untouched.
    if (reply.team_list().empty()) return;
    const WarfareTeam team(reply.team_list(0));
    if (static_cast<TowerRequest>(reply.op_type()) == TowerRequest::kCreate)
        onCreated(team);
    else
        onJoined(team);
}

void WarfareManager::onCreated(const WarfareTeam& team) {
    // Must be tested before applyTeam(), which takes such an id as the end of the room and would
    // remove the one that the player has.
    if (team.id <= 0) return;
    applyTeam(team);
    notifyObservers(&WarfareObserver::onCreateTeam, team.type, team.id);
    // In a tower, the player creates the room from the dialog that shows the room, so this dialog is already open.
    if (team.type == TeamType::kWarTeam) TeamKind::openPage(team.type);
}
void WarfareManager::onJoined(const WarfareTeam& team) {
    if (team.id <= 0) return;
    applyTeam(team);
    notifyObservers(&WarfareObserver::onJoinMatchTeam, team.type);
    TeamKind::openPage(team.type);
}

// Stores the server's state of a room. An id of 0 or less means that the room is gone. If the id
// differs from the stored one, the room counts as new. This also holds when a room from
// createMyTeam() gets its id from the server: the pause for posting is dropped and the line-up is
// sent.
void WarfareManager::applyTeam(WarfareTeam team) {
    const TeamType type = team.type;
    if (team.id <= 0) return leaveTeam(type);
    WarfareTeam& own = m_teams[type];
    const bool isNew = own.id != team.id;
    // Read before `own` is overwritten. In a new room, the old owner is set to the new one, so
    // entering a room isn't reported as a change of owner. If lord 5 hands over a known room to
    // lord 8, the values are 5 and 8, and the observers are told.
    const int64_t oldOwner = isNew ? team.ownerId : own.ownerId;
    own = std::move(team);
    if (isNew) {
        m_postTimes.erase(type);  // the new room hasn't been posted yet
        bringLineUp(own);
    }
    if (own.ownerId != oldOwner) notifyObservers(&WarfareObserver::onChangeTeamOwner);
    notifyObservers(&WarfareObserver::onGetMyTeamInfo, type);
}

// Sends the line-up that TeamKind holds for this kind of room, if there is one. This happens when
// a room is new and once more when the player's data has been loaded, because a room may have been
// stored before his heroes were known.
void WarfareManager::bringLineUp(const WarfareTeam& team) {
    const LineUp lineUp = TeamKind::getLineUp(team.type);
    if (team.id > 0 && !lineUp.empty()) Socket::instance().send(lineUpRequest(team, lineUp));
}

void WarfareManager::onExitWarTeamRequest(TeamType type) {
    // Set before the request, so that leaveTeam() doesn't tell a member who leaves by himself that
    // his room was dissolved. Without a room the flag becomes false. Otherwise it would remain set
    // and suppress the tip for a later room.
    m_expectsEnd = hasTeam(type);
    if (type == TeamType::kWarTeam) return Socket::instance().sendAndLock(msg::msgc12514());
    // The message for a tower needs the id of the room, so nothing is sent for a room that exists
    // only in this client.
    if (!m_expectsEnd) return;
    Socket::instance().sendAndLock<msg::msgc13704>([&](auto& request) {
        request.set_op_type(static_cast<int>(TowerLeave::kExit));
        request.set_team_id(getMyTeam(type)->id);
        request.set_role_id(GamePlayer::instance().getPlayerID());
    });
}
void WarfareManager::onExitTowerReply(const msg::msgs13704& reply) {
    WarfareTeam* team = findTeam(reply.team_id());
    const WarfareRole* found = team ? team->getRole(reply.role_id()) : nullptr;
    if (!found) return;
    // Copied, because leaveTeam() destroys the room and erase_if() removes the member, while the
    // observers still get his data afterwards. The type is saved for the same reason.
    const WarfareRole role = *found;
    const TeamType type = team->type;
    if (isMe(role.id))
        leaveTeam(type);
    else
        std::erase_if(team->roles, [&](const WarfareRole& one) { return one.id == role.id; });
    notifyObservers(&WarfareObserver::onExitTowerTeam, type, role, isMe(role.id));
}

void WarfareManager::onRemoveTeamRequest() {
    m_expectsEnd = hasTeam();
    Socket::instance().send(msg::msgc12511());
}

// Ends a room, whatever the cause. The flag is cleared even if there is no room, so it covers one
// end only. The room is taken out of the map before the observers are called, so hasTeam() is
// already false for them. A second message about the same end finds nothing and stops.
void WarfareManager::leaveTeam(TeamType type) {
    const bool isExpected = std::exchange(m_expectsEnd, false);
    const auto left = m_teams.extract(type);
    if (left.empty()) return;
    // The captain's room also closes after its fight, for example when the beast is dead. He needs no message then.
    if (!isExpected && !isMe(left.mapped().ownerId)) g_scene->showTipByKey("Warfare_dissolved");
    // Outside of chief rooms, a fight still going on is cut short. If it was to end at 1000 and
    // the room closes at 940, it ends at 940 and can be shown at once. A fight that ended at 900
    // keeps this time.
    if (left.mapped().isFor(WarfareType::kBoss))
        notifyObservers(&WarfareObserver::onBossTeamRemove);
    else if (Fight* fight = findIn(m_fights, type))
        fight->result.endTime = std::min(fight->result.endTime, serverTime());  // the fight ends with its room
    notifyObservers(&WarfareObserver::onGetMyTeamInfo, type);
    notifyObservers(&WarfareObserver::onGetWarfareTabData, WarfareStep::kExit, false);
}

void WarfareManager::onSetTeamAttrRequest(TeamType type, TeamOperateType attribute, bool isOn) {
    if (!hasTeam(type)) return;
    Socket::instance().sendAndLock<msg::msgc13707>([&](auto& request) {
        request.set_team_id(getMyTeam(type)->id);
        request.set_cfg_type(static_cast<int>(attribute));
        request.set_is_open(isOn);
    });
}

// ---------------------------------------------------------------- the fight of the room

void WarfareManager::onWarEmbattleHerosRequest(const LineUp& lineUp, TeamType type) {
    // The message of the drill ground names no room, so this line-up can be sent without having
    // one. A tower room is addressed by its id and must exist.
    if (type == TeamType::kWarTeam)
        return Socket::instance().sendAndLock<msg::msgc12508>(
            [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
    if (hasTeam(type)) Socket::instance().sendAndLock(lineUpRequest(*getMyTeam(type), lineUp));
}
void WarfareManager::onEmbattleTowerReply(const msg::msgs13703& reply) {
    if (isRefused(reply)) {  // the refusal doesn't say to which room it belongs
        for (const TeamType type : {TeamType::kTowerTeam, TeamType::kWarTowerTeam})
            notifyObservers(&WarfareObserver::onWarEmbattleHeros, type, false);
        return;
    }
    WarfareTeam* team = findTeam(reply.team_id());
    if (!team) return;
    // The reply can concern another member. m_lineUps holds only the player's own heroes, so for
    // the others just the power shown in the room is updated.
    if (isMe(reply.role_id())) m_lineUps[team->type] = lineUpOf(reply.card_ids());
    if (WarfareRole* role = findIn(team->roles, reply.role_id(), &WarfareRole::id)) role->power = reply.fight_power();
    notifyObservers(&WarfareObserver::onWarEmbattleHeros, team->type, true);
}

void WarfareManager::onPrepareWarRequest(bool isReady, TeamType type) {
    if (!hasTeam(type)) return;
    if (type == TeamType::kWarTeam)
        return Socket::instance().sendAndLock<msg::msgc12503>([&](auto& request) { request.set_is_ready(isReady); });
    Socket::instance().sendAndLock<msg::msgc13702>([&](auto& request) {
        request.set_team_id(getMyTeam(type)->id);
        request.set_is_ready(isReady);
    });
}
// Does nothing if the room or the member isn't known, for example when a reply arrives after the
// player has left.
void WarfareManager::setReady(TeamType type, int64_t roleId, bool isReady) {
    WarfareTeam* team = findIn(m_teams, type);
    WarfareRole* role = team ? findIn(team->roles, roleId, &WarfareRole::id) : nullptr;
    if (!role) return;
    role->isReady = isReady;
    notifyObservers(&WarfareObserver::onPrepareWar);
    notifyObservers(&WarfareObserver::onGetMyTeamInfo, type);
}

void WarfareManager::onWarfareBattleRequest(TeamType type, int copyId) {
    if (!hasTeam(type)) return;
    const WarfareTeam& team = *getMyTeam(type);
    if (copyId <= 0) copyId = team.copyId;
    if (type == TeamType::kWarTeam) {
        return Socket::instance().sendAndLock<msg::msgc12504>([&](auto& request) {
            request.set_copy_id(copyId);
            // The difficulty comes from the room, even if the caller has passed another campaign.
            request.set_copy_level(team.copyLevel);
        });
    }
    Socket::instance().sendAndLock<msg::msgc13705>([&](auto& request) {
        request.set_team_id(team.id);
        request.set_def_team_id(copyId);
    });
}

template <class Reply>
void WarfareManager::onFightReply(const Reply& reply) {
    // A copy, because the room may close before the player sees the result. If he is in no room
    // any more, an empty one takes its place, and the check for chief or beast below is made on
    // that one.
    const WarfareTeam team = hasTeam() ? *getMyTeam() : WarfareTeam();
    takeResult({.team = team,
                .isWin = reply.iswin(),
                .endTime = serverTime() + reply.during_time(),
                .reportIds = {reply.report_id_list().begin(), reply.report_id_list().end()},
                .rewards = rewardsOf(reply.raward_list()),
                .ownerRewards = rewardsOf(reply.captain_raward_list())},
               reply.fight_player());
    if (!team.isFor(WarfareType::kBoss) && !team.isFor(WarfareType::kAnimal)) return;
    // After a victory the room closes, and leaveTeam() must not show its members the tip about a
    // dissolved room.
    if (reply.iswin()) m_expectsEnd = true;
    notifyObservers(&WarfareObserver::onExitAnimalTeam, team, reply.iswin());
}
// The end is set to the current time, so getNowWarState() doesn't list a fight in a tower, and
// loadCacheBattle() can show it immediately.
void WarfareManager::onTowerFightReply(const msg::msgs13705& reply) {
    const WarfareTeam* team = findTeam(reply.team_id());
    if (!team) return;
    takeResult({.team = *team,
                .isWin = reply.is_win(),
                .endTime = serverTime(),
                .reportIds = {reply.report_id_list().begin(), reply.report_id_list().end()}},
               reply.fight_player());
}
template <class Players>
void WarfareManager::takeResult(WarfareResult result, const Players& players) {
    // Saved first, because `result` is moved away in the next statement.
    const int64_t endTime = result.endTime;
    // There is one place for each kind of room. A new fight replaces an earlier one that the
    // player hasn't seen yet.
    Fight& fight = m_fights[result.team.type] = {std::move(result), {}};
    // The order of the message is kept, because onReportReply() drops the armies from the front,
    // one for each further report.
    for (const msg::msgfightplayer& ally : players) {
        fight.armies.push_back(BattleLoadingScene::armyOf(ally));
        fight.armies.back().isOur = true;
    }
    notifyObservers(&WarfareObserver::onFightStateChange);
    notifyObservers(&WarfareObserver::onExitInfo, endTime);
}

std::vector<TeamType> WarfareManager::getNowWarState() const {
    std::vector<TeamType> fighting;
    for (const auto& [type, fight] : m_fights) {
        // At exactly `endTime` the fight counts as over. loadCacheBattle() draws the same line, so
        // a fight is either listed here or ready to be shown.
        if (fight.result.endTime > serverTime()) fighting.push_back(type);
    }
    return fighting;
}

std::optional<int64_t> WarfareManager::getNextBattleTime() const {
    // Stays empty if no fight is waiting. The first fight is compared with itself through
    // value_or(). With ends at 1060 and 1000, `next` becomes 1060 and then 1000.
    std::optional<int64_t> next;
    for (const auto& [type, fight] : m_fights)
        next = std::min(next.value_or(fight.result.endTime), fight.result.endTime);
    return next;
}

void WarfareManager::loadCacheBattle(TeamType type) {
    const Fight* waiting = findIn(m_fights, type);
    if (!waiting || waiting->result.endTime > serverTime() || m_awaited != 0) return;
    // Taking the fight out of m_fights ensures that it is shown only once. `waiting` points into
    // the extracted entry and must not be used after this line.
    m_watched = std::move(m_fights.extract(type).mapped());
    notifyObservers(&WarfareObserver::onFightStateChange);
    // Without a report there is nothing to replay, so the observers get the result at once.
    if (m_watched->result.reportIds.empty()) return showResult();
    m_awaited = m_watched->result.reportIds.front();
    Socket::instance().send<msg::msgc10302>([this](auto& request) { request.set_report_id(m_awaited); });
}

// Reports that other features have requested are ignored. The other reports of this fight are loaded later, one after
// another.
void WarfareManager::onReportReply(const msg::msgs10302& reply) {
    if (m_awaited == 0 || (reply.err_code() == 0 && reply.report().id() != m_awaited)) return;
    // Cleared before anything else happens, so isLoadingBattle() is false when the observers are
    // called and the next fight can be loaded. If the report can't be had, the player still gets
    // the result, just without a replay.
    m_awaited = 0;
    if (reply.err_code() != 0) return showResult();
    const auto& [result, armies] = *m_watched;
    auto args = BattleLoadingScene::argsOf(reply, PlayMode::kWarfare, 1, false);
    args.attackQueue = armies;
    // Each further battle begins with one army less at the front. With armies A, B, C and four
    // reports, the first battle has A, B, C, the second B, C, the third C and the fourth none.
    // std::min() keeps the start within the queue if there are more reports than armies.
    for (size_t i = 1; i < result.reportIds.size(); ++i) {
        const size_t done = std::min(i, armies.size());
        args.nextBattles.push_back({.reportId = result.reportIds[i],
                                    .attackQueue = {armies.begin() + static_cast<std::ptrdiff_t>(done), armies.end()}});
    }
    // `result` and `armies` refer to m_watched, which stays filled during the replay. When the
    // replay ends, the callback from the constructor calls showResult(), which reads it.
    m_replay.in(TeamKind::getLand(result.team.type)).start(std::move(args), {.isWin = result.isWin});
}

void WarfareManager::showResult() {
    // m_watched must hold a fight here. It is emptied before the observers are told, so one of
    // them may call loadCacheBattle() for the next fight right away without its data being
    // overwritten.
    const WarfareResult result = std::exchange(m_watched, std::nullopt)->result;
    notifyObservers(&WarfareObserver::onFightResult, result);
}

// ---------------------------------------------------------------- invitations

void WarfareManager::onGetInviteFriendListRequest() { Socket::instance().send(msg::msgc12515()); }

void WarfareManager::onGetTowerInviteRequest(int64_t friendId, TeamType type) {
    if (!hasTeam(type)) return;
    if (type == TeamType::kWarTeam)
        return Socket::instance().sendAndLock<msg::msgc12509>([&](auto& request) { request.set_friend_id(friendId); });
    Socket::instance().sendAndLock<msg::msgc13708>([&](auto& request) {
        request.set_friend_id(friendId);
        request.set_team_id(getMyTeam(type)->id);
    });
}

int64_t WarfareManager::onApplyJoinkWarfareRequest(TeamType type) {
    constexpr int64_t kPause = 30;  // seconds
    if (!hasTeam(type)) return 0;
    // A room that hasn't been posted gets the value 0 here and can be posted at once. applyTeam()
    // erases the entry for a new room for this purpose.
    int64_t& next = m_postTimes[type];
    if (next > serverTime()) return next - serverTime();
    const WarfareTeam& team = *getMyTeam(type);
    const GamePlayer& player = GamePlayer::instance();
    // If the room is posted at 1000, `next` is 1030. Another attempt at 1012 sends nothing and
    // returns 18.
    next = serverTime() + kPause;
    // The keys must match those that the chat reads from the room, such as "team_type" in the tap
    // handler of the invitation.
    ChatManager::instance().onApplyJoinkWarfareRequest(
        type == TeamType::kWarTeam ? ChatType::kApplyTeamWarfare : ChatType::kApplyTower,
        {{"war_full_name", team.getWarFullName()},
         {"team_type", static_cast<int>(type)},
         {"team_id", std::to_string(team.id)},
         {"copy_id", team.copyId},
         {"roleName", player.getRoleName()},
         {"level", player.getLevel()},
         {"icon", player.getIcon()},
         {"rank", MatchManager::instance().getRankLv()}});
    notifyObservers(&WarfareObserver::onApplyTeamWar);
    notifyObservers(&WarfareObserver::onGetWarfareTabData, WarfareStep::kApply, true);
    return kPause;
}
