/*
 * Keeps a separate list of twelve teams for each player and week, and handles how he gets into one
 * of them or fills his own. The list is made when it is first asked for, and everything here reads
 * and changes that stored copy. During sign-up a strong player is given a team to lead and a
 * weaker one is invited into an existing team. His requests are checked against the sign-up phase
 * and the free seats, and arrivals that take a moment pass through one function that checks again
 * before it adds anybody.
 */
#include <algorithm>
#include <array>

#include "Commands.h"
#include "People.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "contests/Ladder.h"
#include "legion/Legions.h"
#include "war/EmperorWar.h"
#include "war/WarClock.h"

// Who fights for the throne: the twelve lords with the most dragon qi lead, the others join them in the evening.

namespace {

// The leader's seat is counted too, so he has room for two others.
constexpr int kSeats = 3;
// Lies outside 1 to 12, the ids of the teams made from the table, so the two kinds can't be
// confused.
constexpr int64_t kOwnTeam = 100;  // the one that the player leads

// The teams as they are when the evening begins, the strongest leader first.
struct FirstTeam {
    int members = 0;         // besides the leader
    bool isOpen = false;     // he takes whoever asks; the others never answer
    bool isForeign = false;  // from another server of the area
};
// Row n - 1 describes team n. The number of rows also sets how many leaders are looked up and down
// to which place a player may lead.
constexpr FirstTeam kTeams[] = {{2},
                                {},
                                {.members = 1, .isOpen = true},
                                {.isForeign = true},
                                {.members = 1, .isOpen = true},
                                {.members = 2},
                                {.members = 1, .isOpen = true},
                                {.isForeign = true},
                                {.members = 1, .isOpen = true},
                                {},
                                {.members = 2},
                                {.isForeign = true}};

// By their power of today.
const Lord& leaderOf(int number) {
    constexpr int64_t kFirst = 29;  // the id; the others follow
    std::array<const Lord*, std::size(kTeams)> leaders{};
    for (size_t i = 0; i < leaders.size(); ++i) leaders[i] = findLord(kFirst + static_cast<int64_t>(i));
    // Equal powers keep the order of their ids, so the numbering is the same at each call while
    // the powers are.
    std::ranges::stable_sort(leaders, std::greater(), [](const Lord* lord) { return lord->power; });
    return *leaders.at(static_cast<size_t>(number) - 1);
}
int placeOf(int64_t power) {
    int place = 1;
    // Counts the leaders who are strictly stronger: with three of them he is fourth, and a tie
    // goes in his favour. The result runs from 1 to 13, where 13 means that he is behind all
    // twelve.
    for (int number = 1; number <= std::ssize(kTeams); ++number) place += leaderOf(number).power > power;
    return place;
}

bool isIn(const msg::kingwarteaminfo& team, int64_t roleId) {
    return std::ranges::any_of(team.member_list(), [roleId](const auto& role) { return role.id() == roleId; });
}

void describe(const Lord& lord, int serverId, msg::msgteamroleinfo& out) {
    constexpr int64_t kPowerForQi = 20;
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_level(lord.level);
    out.set_rank(lord.tier);
    out.set_server_id(serverId);
    // Whole division drops the rest: a power of 1999 gives 99. The rank among leaders isn't set
    // here, so callers that need it set it afterwards.
    out.set_loong_value(static_cast<int>(lord.power / kPowerForQi));
}
msg::msgteamroleinfo playersRole(Peer& peer) {
    Lord lord = lordOf(peer);
    // Replaced before the role is filled in, so that the dragon qi and the place come from the
    // same figure.
    lord.power = powerOf(peer);
    msg::msgteamroleinfo role;
    describe(lord, peer.role().serverId, role);
    role.set_loong_rank(placeOf(lord.power));
    return role;
}

msg::kingwarteaminfo makeTeam(Peer& peer, int number) {
    // Each team has two ids to itself: team 1 takes 1003 and 1004, team 2 would begin at 1005.
    // More than two members in a row of the table would run into the next team's ids.
    constexpr int64_t kMembers = 1001;  // the id after which they begin
    const FirstTeam& first = kTeams[number - 1];
    const int own = peer.role().serverId, serverId = first.isForeign ? otherServer(own) : own;
    msg::kingwarteaminfo team;
    team.set_team_id(number);
    team.set_leader_id(leaderOf(number).id);
    // The leader must come first, because the ranking list takes member 0 for him.
    describe(leaderOf(number), serverId, *team.add_member_list());
    team.mutable_member_list(0)->set_loong_rank(number);
    for (int i = 0; i < first.members; ++i)
        describe(*findLord(kMembers + 2 * number + i), serverId, *team.add_member_list());
    return team;
}

msg::kingwarteaminfo* findTeam(Peer& peer, int64_t id) {
    // Points into the stored list, so what is changed through it stays changed.
    return findIn(emperorWarOf(peer).teams, id, &msg::kingwarteaminfo::team_id);
}
// Null when the player leads none.
msg::kingwarteaminfo* ledTeamOf(Peer& peer) {
    msg::kingwarteaminfo* team = teamOf(peer, peer.role().id);
    return team && team->leader_id() == peer.role().id ? team : nullptr;
}

// Somebody comes in, and the player hears of it.
void join(Peer& peer, int64_t teamId, const msg::msgteamroleinfo& role) {
    msg::kingwarteaminfo* team = findTeam(peer, teamId);
    // Callers may come here after a delay in which the last seat was taken or the lord found
    // another team. He is then dropped without a message.
    if (!team || team->member_list_size() >= kSeats || teamOf(peer, role.id())) return;
    *team->add_member_list() = role;
    msg::msgs13526 push;
    *push.mutable_teaminfo() = *team;
    push.set_role_id(role.id());
    peer.send(push);
}

void sendTeams(Peer& peer) {
    // While the player is on the war's map, this brings the count of towns and of the fallen up to
    // date first. Elsewhere it returns at once.
    countTowns(peer);
    msg::msgs13520 reply;
    EmperorWar& war = emperorWarOf(peer);
    const msg::msgteamroleinfo self = playersRole(peer);
    int place = 0;
    for (msg::kingwarteaminfo& team : war.teams) {
        msg::msgteamroleinfo& leader = *team.mutable_member_list(0);
        const bool isOwn = leader.id() == self.id();
        if (!isOwn) ++place;
        // The others are counted in list order and make room for the player: if he is fourth, the
        // third of them stays 3 and the fourth becomes 5. At place 13 nobody moves. His own team
        // stands last in the list but still shows his real place.
        leader.set_loong_rank(isOwn ? self.loong_rank() : place + (place >= self.loong_rank() ? 1 : 0));
        *reply.add_loong_rank_list() = leader;
    }
    // Copied after the loop, so that the teams carry the new ranks as well.
    reply.mutable_team_list()->Assign(war.teams.begin(), war.teams.end());
    // A player who leads is already in the list as his team's leader. Anybody else is added at the
    // end, so that he sees his own place.
    if (!ledTeamOf(peer)) *reply.add_loong_rank_list() = self;
    reply.mutable_request_teamid_list()->Assign(war.requests.begin(), war.requests.end());
    if (const msg::kingwarteaminfo* own = teamOf(peer, peer.role().id)) reply.set_team_id(own->team_id());
    peer.send(reply);
}

// ---------------------------------------------------------------- what comes to the player by itself

// He leads in the place of the last of the others.
void lead(Peer& peer) {
    if (teamOf(peer, peer.role().id)) return;
    msg::kingwarteaminfo team;
    team.set_team_id(kOwnTeam);
    team.set_leader_id(peer.role().id);
    *team.add_member_list() = playersRole(peer);
    // Overwriting the twelfth team keeps the count at twelve and leaves teams 1 to 11 where the
    // table's numbers expect them.
    emperorWarOf(peer).teams.back() = team;
    sendTeams(peer);
}

// Two lords want to join him.
void askToJoin(Peer& peer) {
    msg::kingwarteaminfo* own = ledTeamOf(peer);
    if (!own) return;
    for (const size_t number : {0, 1}) {
        const Lord& lord = *findLoner(number);
        // The requests stay with the team until the player answers them. A lord who has found a
        // team meanwhile is passed over.
        if (!teamOf(peer, lord.id)) describe(lord, peer.role().serverId, *own->add_request_list());
    }
    msg::msgs13523 push;
    *push.mutable_team() = *own;
    peer.send(push);
}

void invitePlayer(Peer& peer) {
    constexpr int64_t kInviting = 3;
    if (teamOf(peer, peer.role().id)) return;
    // Team 3 starts with a leader and one member, so one seat is free. It is still in the list,
    // since leading replaces only the last team.
    msg::msgs13525 push;
    *push.mutable_teaminfo() = *findTeam(peer, kInviting);
    // Remembered because accepting is refused for any team but this one.
    emperorWarOf(peer).invited = kInviting;
    peer.send(push);
}

const RoleRule evening(nullptr, [](Peer& peer) {
    constexpr double kLater = 60;
    if (emperorWarState() != KingWarBtnState::kSignUp || !legionOf(peer)) return;
    // Marks the week as dealt with, so this happens once. It comes after the checks on phase and
    // legion, so that a visit too early doesn't use it up.
    if (std::exchange(emperorWarOf(peer).isCalled, true)) return;
    const bool isLeader = placeOf(powerOf(peer)) <= std::ssize(kTeams);
    if (isLeader) lead(peer);
    after(peer, kLater, [isLeader](Peer& player) {
        // Sign-up may have ended during the delay, so the phase is checked again. Whether he leads
        // was settled before it and isn't worked out anew.
        if (emperorWarState() == KingWarBtnState::kSignUp) isLeader ? askToJoin(player) : invitePlayer(player);
    });
});

// lead 1: the player has a team of his own, which two lords want to join. lead 0: somebody invites him into his.
const Command leading("lead", [](Peer& peer, bool isOwn) {
    if (!isOwn) return invitePlayer(peer);
    // Has to come first, since nobody asks to join a player who leads no team.
    lead(peer);
    askToJoin(peer);
});

// ---------------------------------------------------------------- what he asks

const Rule info([](Peer& peer, const msg::msgc13520&) {
    if (emperorWarState() < KingWarBtnState::kSignUp) refuse(kNoTeams);
    sendTeams(peer);
});

void needSignUp() {
    // The rules below rely on refuse not returning: they use their team pointer right after such a
    // check.
    if (emperorWarState() != KingWarBtnState::kSignUp) refuse(kNotNow);
}

const Rule apply([](Peer& peer, const msg::msgc13522& request) {
    const msg::kingwarteaminfo* team = findTeam(peer, request.team_id());
    needSignUp();
    if (teamOf(peer, peer.role().id)) refuse(kHasTeam);
    if (!team || team->member_list_size() >= kSeats) refuse(kFull);
    auto& requests = emperorWarOf(peer).requests;
    // Asking the same team twice keeps one entry, and the full list is sent back either way.
    if (std::ranges::find(requests, team->team_id()) == requests.end()) requests.push_back(team->team_id());
    msg::msgs13522 reply;
    reply.mutable_request_teamid_list()->Assign(requests.begin(), requests.end());
    peer.send(reply);
    constexpr double kThinks = 2;
    // The id is from 1 to 12 here and fits the table: whoever leads team 100 is a member of it and
    // was refused above. Teams that aren't open leave the request standing.
    if (kTeams[team->team_id() - 1].isOpen)
        after(peer, kThinks, [id = team->team_id()](Peer& player) { join(player, id, playersRole(player)); });
});

const Rule dispose([](Peer& peer, const msg::msgc13523& request, msg::msgs13523& reply) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    needSignUp();
    if (!team) refuse(kNotIn);
    auto& requests = *team->mutable_request_list();
    const auto role = std::ranges::find(requests, request.role_id(), &msg::msgteamroleinfo::id);
    if (role == requests.end()) refuse(kNobody);
    // Any value but 1 turns the lord down. A refusal for want of a seat leaves his request in the
    // list, so it can be answered later.
    if (request.agree() == 1) {
        if (team->member_list_size() >= kSeats) refuse(kFull);
        *team->add_member_list() = *role;
    }
    // Erased after the copy, because role points into this list.
    requests.erase(role);
    *reply.mutable_team() = *team;
});

// Whoever is invited comes.
const Rule invite([](Peer& peer, const msg::msgc13524& request) {
    const msg::kingwarteaminfo* team = ledTeamOf(peer);
    const Lord* lord = findLord(request.firend_id());
    needSignUp();
    if (!team) refuse(kNotIn);
    if (team->member_list_size() >= kSeats) refuse(kFull);
    if (!lord || teamOf(peer, lord->id)) refuse(kNobody);
    msg::msgs13524 reply;
    reply.set_firend_id(lord->id);
    peer.send(reply);
    constexpr double kComes = 2;
    // The answer goes out first and the lord arrives later. Two invitations for one last seat can
    // both be answered, but the seats are checked again on arrival and the second lord stays out.
    after(peer, kComes, [lord](Peer& player) {
        msg::msgteamroleinfo role;
        describe(*lord, player.role().serverId, role);
        join(player, kOwnTeam, role);
    });
});

const Rule accept([](Peer& peer, const msg::msgc13526& request) {
    const msg::kingwarteaminfo* team = findTeam(peer, request.team_id());
    needSignUp();
    if (teamOf(peer, peer.role().id)) refuse(kHasTeam);
    if (!team || team->team_id() != emperorWarOf(peer).invited) refuse(kNotIn);
    // Joining checks this too, but silently; here the player gets an error.
    if (team->member_list_size() >= kSeats) refuse(kFull);
    join(peer, request.team_id(), playersRole(peer));
});

const Rule sendAway([](Peer& peer, const msg::msgc13527& request, msg::msgs13527& reply) {
    msg::kingwarteaminfo* team = ledTeamOf(peer);
    needSignUp();
    // The leader can't send himself away, which keeps him as member 0. The check for membership
    // also ensures that the search below finds somebody to erase.
    if (!team || request.role_id() == peer.role().id || !isIn(*team, request.role_id())) refuse(kNotIn);
    auto& members = *team->mutable_member_list();
    members.erase(std::ranges::find(members, request.role_id(), &msg::msgteamroleinfo::id));
    *reply.mutable_teaminfo() = *team;
});

}  // namespace

KingWarBtnState emperorWarState() { return warPhaseOf(kEmperorWar).state; }

EmperorWar& emperorWarOf(Peer& peer) {
    EmperorWar& war = thisWeek<EmperorWar>(peer);
    // An empty list means that the week's record is new. The order of the teams is fixed by the
    // leaders' powers at this moment and isn't sorted again later.
    if (!war.teams.empty()) return war;
    for (int number = 1; number <= std::ssize(kTeams); ++number) war.teams.push_back(makeTeam(peer, number));
    return war;
}
msg::kingwarteaminfo* teamOf(Peer& peer, int64_t roleId) {
    // Searches this player's list alone, so the same lord may be in a team for one player and free
    // for another.
    return findIn(emperorWarOf(peer).teams, true, [roleId](const auto& team) { return isIn(team, roleId); });
}
