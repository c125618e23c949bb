/*
 * Turns the server's messages about the emperor war into teams and rankings, and answers questions
 * about them. Teams are kept in a map by id. The full reply adds, updates and removes them, while
 * the replies about one application, invitation or removal from a team update a single team.
 * m_myTeamId links the player to his team. It can name a team that isn't in the map, so callers of
 * getMyTeam() must expect null.
 */
#include "EmperorWar/KingWarData.h"

#include <algorithm>
#include <limits>
#include <set>
#include <tuple>

#include "Login/LoginManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "WarWeek/CompetitionArea.h"
#include "proto/KingWarSignUp.pb.h"

namespace {
// The same field has different values for a lord and for a team: 1 marks a defeated lord, 2 a
// defeated team. A team with the value 1 therefore isn't out.
constexpr int kOutMember = 1, kOutTeam = 2;

int64_t self() { return GamePlayer::instance().getPlayerID(); }
std::vector<KingWarRole> rolesOf(const google::protobuf::RepeatedPtrField<msg::msgteamroleinfo>& infos) {
    return {infos.begin(), infos.end()};
}
}  // namespace

std::string KingWarLord::getAreaName() const {
    const LoginManager::ServerPtr server = LoginManager::instance().getServer(serverId);
    return server ? server->getAreaName(true) : "";
}

KingWarRole::KingWarRole(const msg::msgteamroleinfo& info)
    : KingWarLord{info.name(), info.level(), info.icon(), info.server_id()},
      id(info.id()),
      effect(info.effect()),
      rankLv(info.rank()),
      loongVal(info.loong_value()),
      loongRank(info.loong_rank()),
      isOut(info.out() == kOutMember) {}

// ---------------------------------------------------------------- a team

void KingWarTeamModel::updateInfo(const msg::kingwarteaminfo& info) {
    m_id = info.team_id();
    m_leaderId = info.leader_id();
    m_members = rolesOf(info.member_list());
    // false sorts before true, so the leader comes first: with leader 7, the members 3, 7, 5
    // become 7, 3, 5. m_leaderId must be set before this.
    std::ranges::sort(m_members, {},
                      [this](const KingWarRole& role) { return std::pair(role.id != m_leaderId, role.id); });
    // Not sorted, because the order of the message is the order of the applications.
    m_requests = rolesOf(info.request_list());
    m_isOut = info.out() == kOutTeam;
}

const KingWarRole* KingWarTeamModel::getMember(int64_t roleId) const {
    return findIn(m_members, roleId, &KingWarRole::id);
}
const KingWarRole* KingWarTeamModel::getLeaderInfo() const { return getMember(m_leaderId); }
bool KingWarTeamModel::getIsMyTeam() const { return isHasMember(self()); }
bool KingWarTeamModel::isSelfOut() const {
    const KingWarRole* own = getMember(self());
    return own && own->isOut;
}

// ---------------------------------------------------------------- messages of the server

void KingWarData::handlerKingWarInfoMsg(const msg::msgs13520& reply) {
    m_myTeamId = reply.team_id();
    std::set<int64_t> ids;
    for (const auto& info : reply.team_list()) {
        updateTeam(info);
        ids.insert(info.team_id());
    }
    // Removes the teams that the reply no longer lists. This must happen before findMyTeam(),
    // which could otherwise find the player in a team that is gone.
    std::erase_if(m_teams, [&](const auto& team) { return !ids.contains(team.first); });
    findMyTeam();
    m_loongRank = rolesOf(reply.loong_rank_list());
    std::ranges::sort(m_loongRank, {}, [](const KingWarRole& role) { return std::pair(role.loongRank, role.id); });
    // Comes after the teams are updated, because only teams in the map can be marked. A new team
    // would otherwise miss its mark.
    updateApplyTeams(reply.request_teamid_list());
}

// Only the run is kept. The rankings, the player's team id and the times of his applications are
// lost along with the teams.
void KingWarData::handlerKingWarErrCode13518() { *this = KingWarData(getRun()); }

void KingWarData::handlerKingWarResultMsg(const msg::msgs13521& push) {
    m_myTeamId = push.team_id();
    findMyTeam();
    m_resultRank.clear();
    for (const auto& info : push.king_war_rank_list()) {
        m_resultRank.push_back({{info.name(), info.level(), info.icon(), info.server_id()},
                                info.team_id(),
                                info.leader_id(),
                                info.rank(),
                                info.left_member(),
                                info.city_num()});
    }
    // Teams with the same rank keep the order of the message.
    std::ranges::stable_sort(m_resultRank, {}, &KingWarResult::rank);
}

void KingWarData::handlerKingWarApplyTeamMsg(const msg::msgs13522& reply) {
    updateApplyTeams(reply.request_teamid_list());
}

void KingWarData::handlerKingWarDisposeApplyMsg(const msg::msgs13523& reply) { updateTeam(reply.team()); }

void KingWarData::handlerKingWarAgreeInviteMsg(const msg::msgs13526& reply) {
    const KingWarTeamModel& team = updateTeam(reply.teaminfo());
    // If another lord has joined, only the team's data changes. The team id and the tip concern
    // the player himself.
    if (reply.role_id() != self()) return;
    m_myTeamId = team.getId();
    g_scene->showTipByKey("KingWar_joined");
}

void KingWarData::handlerKingWarKickOutTeamMsg(const msg::msgs13527& reply) {
    updateTeam(reply.teaminfo());
    if (reply.role_id() != self()) return;
    // findMyTeam() only sets an id and never clears one, so the id must be reset here.
    m_myTeamId = 0;
    g_scene->showTipByKey("KingWar_kicked");
}

// An existing team is updated instead of replaced, so that it keeps the state of the player's application.
KingWarTeamModel& KingWarData::updateTeam(const msg::kingwarteaminfo& info) {
    // Builds a team from the message only if the id is new, so updateInfo() is needed just for
    // existing teams.
    const auto [team, isNew] = m_teams.try_emplace(info.team_id(), info);
    if (!isNew) team->second.updateInfo(info);
    return team->second;
}

void KingWarData::updateApplyTeams(const google::protobuf::RepeatedField<int64_t>& ids) {
    // The ids are the complete list: a team that isn't in it loses its mark. With the ids {4},
    // team 4 is marked and all others are cleared.
    for (auto& [id, team] : m_teams) team.setIsApply(std::ranges::find(ids, id) != ids.end());
}

// Finds the player's team in the lists of members. If he is in none of them, the team id from the message remains.
void KingWarData::findMyTeam() {
    // Writes only m_myTeamId and leaves the map as it is, so it can run after any change of the
    // teams.
    for (const auto& [id, team] : m_teams) {
        if (team.getIsMyTeam()) m_myTeamId = id;
    }
}

// ---------------------------------------------------------------- teams

KingWarTeamModel* KingWarData::getTeam(int64_t id) { return findIn(m_teams, id); }

std::vector<int64_t> KingWarData::getTeamList() const {
    std::vector<std::tuple<int, int64_t, int64_t>> places;
    for (const auto& [id, team] : m_teams) {
        const KingWarRole* leader = team.getLeaderInfo();
        // Sorts by the leader's place, then by leader id and team id, so that the order is the
        // same on each call. The largest int puts teams without a leader last: places 2, none and
        // 1 are listed as 1, 2, none.
        places.emplace_back(leader ? leader->loongRank : std::numeric_limits<int>::max(), team.getLeaderId(), id);
    }
    std::ranges::sort(places);
    std::vector<int64_t> ids;
    for (const auto& place : places) ids.push_back(std::get<2>(place));
    return ids;
}

bool KingWarData::isLeader() {
    const KingWarTeamModel* team = getMyTeam();
    return team && team->getLeaderId() == self();
}

bool KingWarData::isFree(int64_t roleId) const {
    return std::ranges::none_of(m_teams, [roleId](const auto& team) {
        // A team of one doesn't bind its member: {7} leaves lord 7 free, {7, 9} doesn't.
        return team.second.isHasMember(roleId) && team.second.getCurMemberNum() > 1;
    });
}
bool KingWarData::isFree() const { return isFree(self()); }

// Players can only apply to teams whose leader is from the same server.
bool KingWarData::isCanApply(const KingWarTeamModel& team) {
    const KingWarRole* leader = team.getLeaderInfo();
    // isFree() alone isn't enough: a player who is alone in his team is free, but can't apply to
    // that same team. The leader must be checked for null before his server is read.
    return getState() == KingWarBtnState::kSignUp && team.isHasPos() && !team.getIsMyTeam() && isFree() && leader &&
           leader->serverId == CompetitionArea::getMergeServerId();
}
