#include <algorithm>
#include <optional>
#include <vector>

#include "Commands.h"
#include "Match/MatchTables.h"
#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "WarWeek/EntrantTables.h"
#include "activities/Missions.h"
#include "legion/Legions.h"
#include "proto/KingWarSignUp.pb.h"
#include "social/Mail.h"
#include "war/OwnRealm.h"
#include "war/WarClock.h"

// The emperor war: a dozen teams to begin with. It is over two minutes into the fighting.

namespace {

constexpr int kPlayType = 2, kSeats = 3, kTeams = 12;
constexpr int kNoTeams = 13518, kNotNow = 13521, kHasTeam = 13522, kFull = 13523, kNobody = 13524, kNotIn = 13525;
constexpr int64_t kOwnTeam = 100;  // the one that the player leads

struct KingWar {
    std::vector<msg::kingwarteaminfo> teams;
    std::vector<int64_t> requests;  // the teams that the player wants to join
    int64_t invited = 0;            // the one that wants him
};
// Whether the player knows how it ended; nothing before his login.
struct KnowsEnd : std::optional<bool> {};

bool isIn(const msg::kingwarteaminfo& team, int64_t roleId) {
    return std::ranges::any_of(team.member_list(), [roleId](const auto& role) { return role.id() == roleId; });
}

void describe(const Lord& lord, int serverId, int place, msg::msgteamroleinfo& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_level(lord.level);
    out.set_rank(lord.tier);
    out.set_server_id(serverId);
    out.set_loong_rank(place);
    out.set_loong_value(std::max(300, 24000 - 1150 * place));
}
msg::msgteamroleinfo playersRole(Peer& peer) {
    constexpr int kPlace = 9;
    msg::msgteamroleinfo role;
    describe(lordOf(peer), peer.role().serverId, kPlace, role);
    return role;
}

msg::kingwarteaminfo makeTeam(Peer& peer, int number) {
    constexpr int64_t kLeaders = 28, kMembers = 1001;     // the ids after which their lords begin
    const int others = number % 5 == 1 ? 2 : number % 2;  // every fifth is full
    const int own = peer.role().serverId, serverId = number % 4 == 0 ? otherServer(own) : own;
    msg::kingwarteaminfo team;
    team.set_team_id(number);
    team.set_leader_id(findLord(kLeaders + number)->id);
    describe(*findLord(kLeaders + number), serverId, number < 9 ? number : number + 1, *team.add_member_list());
    for (int i = 0; i < others; ++i)
        describe(*findLord(kMembers + 2 * number + i), serverId, 0, *team.add_member_list());
    return team;
}

KingWar& warOf(Peer& peer) {
    KingWar& war = thisWeek<KingWar>(peer);
    if (!war.teams.empty()) return war;
    for (int number = 1; number <= kTeams; ++number) war.teams.push_back(makeTeam(peer, number));
    return war;
}

msg::kingwarteaminfo* findTeam(Peer& peer, int64_t id) {
    return findIn(warOf(peer).teams, id, &msg::kingwarteaminfo::team_id);
}
msg::kingwarteaminfo* teamOf(Peer& peer, int64_t roleId) {
    return findIn(warOf(peer).teams, true, [roleId](const auto& team) { return isIn(team, roleId); });
}
// Null when the player leads none.
msg::kingwarteaminfo* ledTeamOf(Peer& peer) {
    msg::kingwarteaminfo* team = teamOf(peer, peer.role().id);
    return team && team->leader_id() == peer.role().id ? team : nullptr;
}

KingWarBtnState stateNow() { return warPhaseOf(kPlayType).state; }

// Somebody comes in, and the player hears of it.
void join(Peer& peer, int64_t teamId, const msg::msgteamroleinfo& role) {
    msg::kingwarteaminfo* team = findTeam(peer, teamId);
    if (!team || team->member_list_size() >= kSeats || teamOf(peer, role.id())) return;
    *team->add_member_list() = role;
    msg::msgs13526 push;
    *push.mutable_teaminfo() = *team;
    push.set_role_id(role.id());
    peer.send(push);
}

// ---------------------------------------------------------------- teams

void sendTeams(Peer& peer) {
    msg::msgs13520 reply;
    const KingWarBtnState state = stateNow();
    const KingWar& war = warOf(peer);
    for (const msg::kingwarteaminfo& team : war.teams) {
        msg::kingwarteaminfo& out = *reply.add_team_list();
        out = team;
        const bool isBeaten = team.team_id() % 3 == 0;
        if (state >= KingWarBtnState::kFight) {
            out.set_out(isBeaten ? 2 : 1);
            for (msg::msgteamroleinfo& role : *out.mutable_member_list()) role.set_out(isBeaten);
        }
        *reply.add_loong_rank_list() = team.member_list(0);
    }
    if (!ledTeamOf(peer)) *reply.add_loong_rank_list() = playersRole(peer);
    reply.mutable_request_teamid_list()->Assign(war.requests.begin(), war.requests.end());
    if (const msg::kingwarteaminfo* own = teamOf(peer, peer.role().id)) reply.set_team_id(own->team_id());
    peer.send(reply);
}
const Rule info([](Peer& peer, const msg::msgc13520&) {
    if (stateNow() < KingWarBtnState::kSignUp) refuse(kNoTeams);
    sendTeams(peer);
});

// The leaders of uneven teams accept whoever comes; the others never answer.
const Rule apply([](Peer& peer, const msg::msgc13522& request) {
    const msg::kingwarteaminfo* team = findTeam(peer, request.team_id());
    if (stateNow() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (teamOf(peer, peer.role().id)) refuse(kHasTeam);
    if (!team || team->member_list_size() >= kSeats) refuse(kFull);
    auto& requests = warOf(peer).requests;
    if (std::ranges::find(requests, team->team_id()) == requests.end()) requests.push_back(team->team_id());
    msg::msgs13522 reply;
    reply.mutable_request_teamid_list()->Assign(requests.begin(), requests.end());
    peer.send(reply);
    constexpr double kThinks = 2;
    if (team->team_id() % 2 == 1)
        after(peer, kThinks, [id = team->team_id()](Peer& player) { join(player, id, playersRole(player)); });
});

const Rule dispose([](Peer& peer, const msg::msgc13523& request, msg::msgs13523& reply) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    if (stateNow() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!team) refuse(kNotIn);
    auto& requests = *team->mutable_request_list();
    const auto role = std::ranges::find(requests, request.role_id(), &msg::msgteamroleinfo::id);
    if (role == requests.end()) refuse(kNobody);
    if (request.agree() == 1) {
        if (team->member_list_size() >= kSeats) refuse(kFull);
        *team->add_member_list() = *role;
    }
    requests.erase(role);
    *reply.mutable_team() = *team;
});

// Whoever is invited comes.
const Rule invite([](Peer& peer, const msg::msgc13524& request) {
    const msg::kingwarteaminfo* team = ledTeamOf(peer);
    const Lord* lord = findLord(request.firend_id());
    if (stateNow() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!team) refuse(kNotIn);
    if (team->member_list_size() >= kSeats) refuse(kFull);
    if (!lord || teamOf(peer, lord->id)) refuse(kNobody);
    msg::msgs13524 reply;
    reply.set_firend_id(lord->id);
    peer.send(reply);
    constexpr double kComes = 2;
    after(peer, kComes, [lord](Peer& player) {
        msg::msgteamroleinfo role;
        describe(*lord, player.role().serverId, 0, role);
        join(player, kOwnTeam, role);
    });
});

const Rule accept([](Peer& peer, const msg::msgc13526& request) {
    const msg::kingwarteaminfo* team = findTeam(peer, request.team_id());
    if (stateNow() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (teamOf(peer, peer.role().id)) refuse(kHasTeam);
    if (!team || team->team_id() != warOf(peer).invited) refuse(kNotIn);
    if (team->member_list_size() >= kSeats) refuse(kFull);
    join(peer, request.team_id(), playersRole(peer));
});

const Rule sendAway([](Peer& peer, const msg::msgc13527& request, msg::msgs13527& reply) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    if (stateNow() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!team || request.role_id() == peer.role().id || !isIn(*team, request.role_id())) refuse(kNotIn);
    auto& members = *team->mutable_member_list();
    members.erase(std::ranges::find(members, request.role_id(), &msg::msgteamroleinfo::id));
    *reply.mutable_teaminfo() = *team;
});

// lead 1: the player has a team of his own, which two lords want to join. lead 0: somebody invites him into his.
const Command lead("lead", [](Peer& peer, bool isOwn) {
    if (!isOwn) {
        msg::msgs13525 push;
        *push.mutable_teaminfo() = warOf(peer).teams[2];
        warOf(peer).invited = push.teaminfo().team_id();
        return peer.send(push);
    }
    if (teamOf(peer, peer.role().id)) return;
    msg::kingwarteaminfo team;
    team.set_team_id(kOwnTeam);
    team.set_leader_id(peer.role().id);
    *team.add_member_list() = playersRole(peer);
    warOf(peer).teams.push_back(team);
    sendTeams(peer);
    msg::kingwarteaminfo& own = *findTeam(peer, kOwnTeam);
    for (const size_t number : {0, 1}) describe(*findLoner(number), peer.role().serverId, 0, *own.add_request_list());
    msg::msgs13523 push;
    *push.mutable_team() = own;
    peer.send(push);
});

// ---------------------------------------------------------------- the fighting

// On the open world, side by side with his team, against the leaders of the others.
void beginWar(Peer& peer, const msg::kingwarteaminfo& own) {
    constexpr int kLargeMatch = 11;  // whose towns lie far apart
    Realm::Setup setup{.mapType = static_cast<int>(PlayerMapType::kKing),
                       .lords = {lordOf(peer)},
                       .towns = MatchingRoomConfig::find(kLargeMatch)->player};
    for (const msg::msgteamroleinfo& role : own.member_list()) {
        const Lord* lord = findLord(role.id());
        if (!lord) continue;
        setup.lords.push_back(*lord);
        setup.ties.emplace_back(lord->id, MatchRelationType::kChen);
    }
    for (const msg::kingwarteaminfo& team : warOf(peer).teams) {
        const Lord* leader = team.team_id() == own.team_id() ? nullptr : findLord(team.leader_id());
        if (leader) setup.lords.push_back(*leader);
    }
    beginRealm(peer, std::move(setup));
}

const Rule enter([](Peer& peer, const msg::msgc13528&, msg::msgs13528&) {
    if (stateNow() != KingWarBtnState::kFight) refuse(kNotNow);
    const msg::kingwarteaminfo* own = teamOf(peer, peer.role().id);
    if (!own) refuse(kNotIn);
    if (const Realm* realm = realmOf(peer)) {
        if (!realm->isForThrone()) refuse(kHasTeam);
        return;
    }
    beginWar(peer, *own);
});

bool isDecided() {
    constexpr int64_t kLasts = 120;
    const WarPhase phase = warPhaseOf(kPlayType);
    if (phase.state != KingWarBtnState::kFight) return phase.state == KingWarBtnState::kEnd;
    return now() >= timeThisWeek(warWeekOf(kPlayType).fight_start_time) + kLasts;
}

// What the rules promise for a team's place, and prestige for its cities.
struct KingWarPay {
    bool isPaid = false;
    KEPT("KingWarPay", isPaid);
};
void pay(Peer& peer, const msg::kingwarresultinfo& result) {
    constexpr int kForCity = 100;
    if (std::exchange(thisWeek<KingWarPay>(peer).isPaid, true)) return;
    const bool isLeader = result.leader_id() == peer.role().id;
    const auto* row = findIn(LegionMapKingRuleRewardConfig::rows(), true, [&](const auto& reward) {
        return reward.master == isLeader && reward.isFor(result.rank());
    });
    if (row)
        sendMail(peer.role().id, "皇帝战奖励", "皇帝战队伍第" + std::to_string(result.rank()) + "名", row->reward_list);
    addPrestige(peer, kForCity * result.city_num());
}

// The player's team comes in third.
void sendResult(Peer& peer) {
    constexpr size_t kPlayersPlace = 2;
    std::vector<msg::kingwarteaminfo> teams = warOf(peer).teams;
    const auto own = std::ranges::find_if(teams, [&peer](const auto& team) { return isIn(team, peer.role().id); });
    msg::msgs13521 push;
    if (own != teams.end()) {
        push.set_team_id(own->team_id());
        const msg::kingwarteaminfo team = *own;
        teams.erase(own);
        teams.insert(teams.begin() + kPlayersPlace, team);
    }
    int rank = 0;
    for (const msg::kingwarteaminfo& team : teams) {
        const msg::msgteamroleinfo& leader = team.member_list(0);
        msg::kingwarresultinfo& row = *push.add_king_war_rank_list();
        row.set_team_id(team.team_id());
        row.set_rank(++rank);
        row.set_leader_id(leader.id());
        row.set_name(leader.name());
        row.set_level(leader.level());
        row.set_icon(leader.icon());
        row.set_server_id(leader.server_id());
        row.set_left_member(rank <= 6 ? team.member_list_size() : 0);
        row.set_city_num(std::max(0, 48 - 7 * rank));
        if (push.has_team_id() && team.team_id() == push.team_id()) pay(peer, row);
    }
    peer.send(push);
}

const RoleRule result(
    [](Peer& peer) {
        if (peer.role().state<KnowsEnd>().emplace(isDecided())) sendResult(peer);
    },
    [](Peer& peer) {
        const Realm* realm = realmOf(peer);
        if (realm && realm->isForThrone() && (isDecided() || realm->end())) endRealm(peer);
        std::optional<bool>& known = peer.role().state<KnowsEnd>();
        if (known && !std::exchange(*known, isDecided()) && *known) sendResult(peer);
    });

}  // namespace
