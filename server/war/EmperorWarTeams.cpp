#include <algorithm>
#include <set>

#include "Commands.h"
#include "People.h"
#include "Storage.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "legion/Legions.h"
#include "lord/Looks.h"
#include "social/Mail.h"
#include "war/EmperorWar.h"
#include "war/WarClock.h"

// The teams of the emperor war (皇帝战). Twelve of the strongest lords lead a team each, and others join them during
// the sign-up. A leader without members may join another team. Then another lord gets a team in his place.

namespace {

using namespace EmperorWarError;

constexpr int kSeats = 3;
constexpr int64_t kFirstLed = 100;  // the first id for teams that players lead; the other teams have lower ids

// How many members each team has at first besides its leader. The team of the strongest leader comes first.
constexpr int kTeams[] = {2, 0, 1, 0, 1, 2, 1, 0, 1, 0, 2, 0};

constexpr int64_t kPowerForQi = 20;
int64_t qiOf(const msg::kingwarteaminfo& team) { return team.member_list(0).loong_value(); }

bool isIn(const msg::kingwarteaminfo& team, int64_t roleId) {
    return std::ranges::any_of(team.member_list(), [roleId](const auto& role) { return role.id() == roleId; });
}

void describe(const Lord& lord, msg::msgteamroleinfo& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_effect(frameOf(lord.id));
    out.set_level(lord.level);
    out.set_rank(lord.tier);
    out.set_loong_value(static_cast<int>(lord.power / kPowerForQi));
}

struct EmperorTeams {
    std::vector<msg::kingwarteaminfo> all;
    int64_t lastLed = kFirstLed - 1;  // id of the latest team that a player leads
    // Lords whom a leader has refused or sent away. Computer-controlled lords among them don't join another team by
    // themselves.
    std::set<int64_t> rejected;
    SAVED_AS("EmperorTeams", all, lastLed, rejected);
};
const Migration allShareThem("2026-12-25 the teams for the throne", [](Migration::States& saved) {
    saved.erase("Weekly<EmperorWar>");  // there was a separate list of teams for each player
});
EmperorTeams& teams() { return World::instance().states.get<Weekly<EmperorTeams>>().in(serverWeekNow()); }

// Makes a team for the strongest lord of server/data/people.json who is in no team.
msg::kingwarteaminfo makeTeam(int number) {
    const auto hasTeam = [](int64_t id) {
        return std::ranges::any_of(teams().all, [id](const auto& team) { return isIn(team, id); });
    };
    const Lord* leader = nullptr;
    for (const Lord& lord : lords()) {
        if (!hasTeam(lord.id) && (!leader || lord.power > leader->power)) leader = &lord;
    }
    msg::kingwarteaminfo team;
    team.set_team_id(number);
    team.set_leader_id(leader->id);
    describe(*leader, *team.add_member_list());
    return team;
}

// Returns the rank of this dragon qi (龙气) among the leaders and the lords of server/data/people.json.
int placeOf(int64_t qi) {
    const auto leads = [](const Lord& lord) {
        return findIn(emperorTeams(), lord.id, &msg::kingwarteaminfo::leader_id);
    };
    return 1 +
           static_cast<int>(std::ranges::count_if(emperorTeams(), [qi](const auto& team) { return qiOf(team) > qi; }) +
                            std::ranges::count_if(lords(), [&](const Lord& lord) {
                                return lord.power / kPowerForQi > qi && !leads(lord);
                            }));
}
msg::msgteamroleinfo playersRole(Peer& peer) {
    Lord lord = lordOf(peer);
    lord.power = powerOf(peer);
    msg::msgteamroleinfo role;
    describe(lord, role);
    role.set_server_id(peer.role().serverId);
    role.set_loong_rank(placeOf(role.loong_value()));
    return role;
}

msg::kingwarteaminfo* findTeam(int64_t id) { return findIn(emperorTeams(), id, &msg::kingwarteaminfo::team_id); }
bool isLedByComputer(const msg::kingwarteaminfo& team) { return team.team_id() < kFirstLed; }
// Returns null if the player doesn't lead a team.
msg::kingwarteaminfo* ledTeamOf(Peer& peer) {
    msg::kingwarteaminfo* team = teamOf(peer.role().id);
    return team && team->leader_id() == peer.role().id ? team : nullptr;
}

// Adds the current names, and what differs between players: the servers of the lords, and the leader's rank, which
// counts the player, too.
msg::kingwarteaminfo seenBy(Peer& peer, msg::kingwarteaminfo team, const msg::msgteamroleinfo& self) {
    for (msg::msgteamroleinfo& role : *team.mutable_member_list()) role.set_server_id(serverOfFighter(peer, role.id()));
    for (auto* roles : {team.mutable_member_list(), team.mutable_request_list()}) {
        for (msg::msgteamroleinfo& role : *roles) role.set_name(currentName(role.id(), role.name()));
    }
    msg::msgteamroleinfo& leader = *team.mutable_member_list(0);
    const bool isAhead = !ledTeamOf(peer) && self.loong_value() > leader.loong_value();
    leader.set_loong_rank(placeOf(leader.loong_value()) + isAhead);
    return team;
}
msg::kingwarteaminfo seenBy(Peer& peer, const msg::kingwarteaminfo& team) {
    return seenBy(peer, team, playersRole(peer));
}

// Sends a team to all players who are online, with the lord who has just joined or left.
template <class Push>
void sendToAll(const msg::kingwarteaminfo& team, int64_t roleId) {
    forEachPlayer([&](Peer& player) {
        Push push;
        *push.mutable_teaminfo() = seenBy(player, team);
        push.set_role_id(roleId);
        player.send(push);
    });
}

void sendRequests(const msg::kingwarteaminfo& team) {
    asPlayer(team.leader_id(), [&](Peer& leader) {
        msg::msgs13523 push;
        *push.mutable_team() = seenBy(leader, team);
        leader.send(push);
    });
}

void forgetRequest(int64_t roleId) {
    for (msg::kingwarteaminfo& team : emperorTeams()) {
        auto& requests = *team.mutable_request_list();
        const auto role = std::ranges::find(requests, roleId, &msg::msgteamroleinfo::id);
        if (role == requests.end()) continue;
        requests.erase(role);
        sendRequests(team);
    }
}

void sendTeams(Peer& peer) {
    countTowns();
    msg::msgs13520 reply;
    const EmperorWarCalls& war = emperorWarCallsOf(peer);
    const msg::msgteamroleinfo self = playersRole(peer);
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        *reply.add_team_list() = seenBy(peer, team, self);
        *reply.add_loong_rank_list() = reply.team_list().rbegin()->member_list(0);
    }
    if (!ledTeamOf(peer)) *reply.add_loong_rank_list() = self;
    reply.mutable_request_teamid_list()->Assign(war.requests.begin(), war.requests.end());
    if (const msg::kingwarteaminfo* own = teamOf(peer.role().id)) reply.set_team_id(own->team_id());
    peer.send(reply);
}

// Puts a new team in the place of another one. Invitations to the old team and requests to join it are deleted.
void replace(msg::kingwarteaminfo& team, msg::kingwarteaminfo next) {
    const int64_t ended = team.team_id();
    team = std::move(next);
    asEachPlayer([ended](Peer& peer) {
        EmperorWarCalls& war = emperorWarCallsOf(peer);
        std::erase(war.requests, ended);
        war.calls.erase(ended);
        if (peer.isThere()) sendTeams(peer);
    });
}

// A lord joins a team. If he has led a team without other members, another lord gets a team in its place.
void join(int64_t teamId, const msg::msgteamroleinfo& role) {
    msg::kingwarteaminfo *team = findTeam(teamId), *left = teamOf(role.id());
    if (!team || team == left || team->member_list_size() >= kSeats || !isFree(role.id())) return;
    *team->add_member_list() = role;
    forgetRequest(role.id());
    sendToAll<msg::msgs13526>(*team, role.id());
    if (!left) return;
    int number = 1;
    while (number != left->team_id() && findTeam(number)) ++number;
    replace(*left, makeTeam(number));
}

// ---------------------------------------------------------------- what happens without a request

// The player gets a team. It replaces the weakest team without players.
void lead(Peer& peer) {
    msg::kingwarteaminfo* weakest = nullptr;
    for (msg::kingwarteaminfo& team : emperorTeams()) {
        const bool hasPlayer = !std::ranges::all_of(
            team.member_list(), [](const auto& role) { return findComputerLord(role.id()) != nullptr; });
        if (!hasPlayer && (!weakest || qiOf(team) < qiOf(*weakest))) weakest = &team;
    }
    if (teamOf(peer.role().id) || !weakest) return;
    msg::kingwarteaminfo team;
    team.set_team_id(++teams().lastLed);
    team.set_leader_id(peer.role().id);
    *team.add_member_list() = playersRole(peer);
    replace(*weakest, std::move(team));
}

// Returns one of the computer-controlled lords who join teams by themselves. He is in no team, waits for no answer, and
// no leader has rejected him. Null if none is left.
const Lord* nextLoner() {
    for (size_t number = 0; number < kLordsWithoutLegion; ++number) {
        const Lord* lord = findLordWithoutLegion(number);
        const auto asks = [lord](const msg::kingwarteaminfo& team) {
            return findIn(team.request_list(), lord->id, &msg::msgteamroleinfo::id) != nullptr;
        };
        if (!teamOf(lord->id) && !teams().rejected.contains(lord->id) && std::ranges::none_of(emperorTeams(), asks))
            return lord;
    }
    return nullptr;
}

// Two computer-controlled lords ask to join the player's team.
void askToJoin(Peer& peer) {
    msg::kingwarteaminfo* own = ledTeamOf(peer);
    if (!own) return;
    for (int lords = 0; lords < 2; ++lords) {
        if (const Lord* lord = nextLoner()) describe(*lord, *own->add_request_list());
    }
    sendRequests(*own);
}

// A computer-controlled lord joins the smallest team that the computer leads. With `alsoPlayers`, he can also join a
// team that a player leads. Returns false if there is no free seat or no lord.
bool fillASeat(bool alsoPlayers = false) {
    std::vector<const msg::kingwarteaminfo*> open;
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        if ((alsoPlayers || isLedByComputer(team)) && team.member_list_size() < kSeats) open.push_back(&team);
    }
    const Lord* free = nextLoner();
    if (open.empty() || !free) return false;
    msg::msgteamroleinfo role;
    describe(*free, role);
    join((*std::ranges::min_element(open, {}, &msg::kingwarteaminfo::member_list_size))->team_id(), role);
    return true;
}
// A lord joins every ten minutes, but not in the first 20 minutes of the sign-up. When the sign-up ends, the other
// seats are filled.
const WorldRule seats(every(600), [] {
    constexpr int64_t kFirst = 1200;
    const int64_t begin = timeThisWeek(warWeekOf(kEmperorWar).sign_up_start_time);
    if (emperorWarState() == KingWarBtnState::kSignUp && now() > begin + kFirst) fillASeat();
});
// Admits all players, or all computer-controlled lords, who still wait for a leader's answer, as long as there are free
// seats.
void admitWaiting(bool players) {
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        const auto waiting = team.request_list();  // a copy, because joining changes the list
        for (const msg::msgteamroleinfo& role : waiting) {
            if ((findComputerLord(role.id()) == nullptr) == players) join(team.team_id(), role);
        }
    }
}
const WorldRule last(atTimeOf(kEmperorWar, &WarWeek::sign_up_end_time), [] {
    admitWaiting(true);
    admitWaiting(false);
    while (fillASeat(true)) {
    }
});

void call(Peer& peer, const msg::kingwarteaminfo& team) {
    msg::msgs13525 push;
    *push.mutable_teaminfo() = seenBy(peer, team);
    emperorWarCallsOf(peer).calls.insert(team.team_id());
    peer.send(push);
}
// The strongest computer-controlled leader of the player's server who has a free seat invites the player.
void invitePlayer(Peer& peer) {
    const msg::kingwarteaminfo* best = nullptr;
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        const bool hasSeat = isLedByComputer(team) && team.member_list_size() < kSeats &&
                             serverOf(peer, team.leader_id()) == peer.role().serverId;
        if (hasSeat && (!best || qiOf(team) > qiOf(*best))) best = &team;
    }
    if (best && !teamOf(peer.role().id)) call(peer, *best);
}

const RoleRule evening(nullptr, [](Peer& peer) {
    constexpr double kLater = 60;
    if (emperorWarState() != KingWarBtnState::kSignUp || !legionOf(peer)) return;
    if (std::exchange(emperorWarCallsOf(peer).isCalled, true)) return;
    const bool isLeader = placeOf(powerOf(peer) / kPowerForQi) <= std::ssize(kTeams);
    if (isLeader) lead(peer);
    after(peer, kLater, [isLeader](Peer& player) {
        if (emperorWarState() == KingWarBtnState::kSignUp) isLeader ? askToJoin(player) : invitePlayer(player);
    });
});

// lead 1: the player gets his own team, and two lords ask to join it. lead 0: a leader invites the player.
const Command leading("lead", [](Peer& peer, bool isOwn) {
    if (!isOwn) return invitePlayer(peer);
    lead(peer);
    askToJoin(peer);
});

// ---------------------------------------------------------------- requests of the client

const Rule info([](Peer& peer, const msg::msgc13520&) {
    if (emperorWarState() < KingWarBtnState::kSignUp) refuse(kNoTeams);
    sendTeams(peer);
});

void needSignUp() {
    if (emperorWarState() != KingWarBtnState::kSignUp) refuse(kNotNow);
}

const Rule apply([](Peer& peer, const msg::msgc13522& request) {
    msg::kingwarteaminfo* team = findTeam(request.team_id());
    const int64_t own = peer.role().id;
    needSignUp();
    if (!isFree(own) || team == teamOf(own)) refuse(kHasTeam);
    if (!team || team->member_list_size() >= kSeats) refuse(kFull);
    auto& requests = emperorWarCallsOf(peer).requests;
    if (std::ranges::find(requests, team->team_id()) == requests.end()) requests.push_back(team->team_id());
    msg::msgs13522 reply;
    reply.mutable_request_teamid_list()->Assign(requests.begin(), requests.end());
    peer.send(reply);
    constexpr double kThinks = 2;
    if (!isLedByComputer(*team)) {
        if (!findIn(team->request_list(), own, &msg::msgteamroleinfo::id))
            *team->add_request_list() = playersRole(peer);
        sendRequests(*team);
    } else {
        after(peer, kThinks, [id = team->team_id()](Peer& player) { join(id, playersRole(player)); });
    }
});

const Rule dispose([](Peer& peer, const msg::msgc13523& request, msg::msgs13523& reply) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    needSignUp();
    if (!team) refuse(kNotIn);
    auto& requests = *team->mutable_request_list();
    const auto found = std::ranges::find(requests, request.role_id(), &msg::msgteamroleinfo::id);
    if (found == requests.end()) refuse(kNobody);
    const msg::msgteamroleinfo role = *found;
    if (request.agree() == 1 && team->member_list_size() >= kSeats) refuse(kFull);
    requests.erase(found);
    if (request.agree() == 1 && !isFree(role.id())) refuse(kNobody);
    asPlayer(role.id(), [&](Peer& player) { std::erase(emperorWarCallsOf(player).requests, team->team_id()); });
    if (request.agree() == 1) {
        join(team->team_id(), role);
    } else {
        teams().rejected.insert(role.id());
        asPlayer(role.id(), sendTeams);
        sendMail(role.id(), "皇帝战", lordOf(peer).name + "谢绝了您的入队申请。");
    }
    *reply.mutable_team() = seenBy(peer, *team);
});

// A player gets an invitation and can accept it. A computer-controlled lord accepts by himself, after two seconds.
const Rule invite([](Peer& peer, const msg::msgc13524& request) {
    const msg::kingwarteaminfo* team = ledTeamOf(peer);
    const int64_t id = request.firend_id();
    needSignUp();
    if (!team) refuse(kNotIn);
    if (team->member_list_size() >= kSeats) refuse(kFull);
    Peer* player = playerOf(id);
    const auto lord = findComputerLord(id);
    const bool isThere = player || lord;
    if (!isThere || !isFree(id) || id == peer.role().id || hasBlocked(id, peer.role().id)) refuse(kNobody);
    msg::msgs13524 reply;
    reply.set_firend_id(id);
    peer.send(reply);
    if (player) return call(*player, *team);
    constexpr double kComes = 2;
    after(peer, kComes, [lord, teamId = team->team_id()](Peer&) {
        msg::msgteamroleinfo role;
        describe(*lord, role);
        join(teamId, role);
    });
});

const Rule accept([](Peer& peer, const msg::msgc13526& request) {
    const msg::kingwarteaminfo* team = findTeam(request.team_id());
    needSignUp();
    if (!isFree(peer.role().id)) refuse(kHasTeam);
    if (!team || !emperorWarCallsOf(peer).calls.contains(team->team_id())) refuse(kNotIn);
    if (team->member_list_size() >= kSeats) refuse(kFull);
    emperorWarCallsOf(peer).calls.erase(team->team_id());  // an invitation can be used only once
    join(request.team_id(), playersRole(peer));
});

const Rule sendAway([](Peer& peer, const msg::msgc13527& request) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    needSignUp();
    if (!team || request.role_id() == peer.role().id || !isIn(*team, request.role_id())) refuse(kNotIn);
    auto& members = *team->mutable_member_list();
    members.erase(std::ranges::find(members, request.role_id(), &msg::msgteamroleinfo::id));
    teams().rejected.insert(request.role_id());
    sendToAll<msg::msgs13527>(*team, request.role_id());
    sendMail(request.role_id(), "皇帝战", lordOf(peer).name + "已将您请出队伍。");
});

}  // namespace

KingWarBtnState emperorWarState() { return warPhaseOf(kEmperorWar).state; }

EmperorWarCalls& emperorWarCallsOf(Peer& peer) { return thisWeek<EmperorWarCalls>(peer); }
std::vector<msg::kingwarteaminfo>& emperorTeams() {
    // Each team has two ids for its first members: 1003 and 1004 for team 1, and so on.
    constexpr int64_t kMembers = 1001;
    auto& all = teams().all;
    for (int number = 1; all.size() < std::size(kTeams); ++number) {
        msg::kingwarteaminfo& team = all.emplace_back(makeTeam(number));
        for (int i = 0; i < kTeams[number - 1]; ++i)
            describe(*findComputerLord(kMembers + 2 * number + i), *team.add_member_list());
    }
    return all;
}
msg::kingwarteaminfo* teamOf(int64_t roleId) {
    return findIn(emperorTeams(), true, [roleId](const auto& team) { return isIn(team, roleId); });
}
bool isFree(int64_t roleId) {
    const msg::kingwarteaminfo* team = teamOf(roleId);
    return !team || team->member_list_size() == 1;
}
int serverOfFighter(Peer& peer, int64_t roleId) {
    const msg::kingwarteaminfo* team = teamOf(roleId);
    return serverOf(peer, team && !findRole(roleId) ? team->leader_id() : roleId);
}
