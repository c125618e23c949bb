#pragma once

#include <set>
#include <vector>

#include "Server.h"
#include "WarWeek/WarCalendar.h"
#include "proto/KingWarSignUp.pb.h"
#include "war/Realm.h"

// What this week's war for the throne (皇帝战) stores for each player: how he can join a team.
struct EmperorWar {
    std::vector<int64_t> requests;  // teams that he has asked to join
    std::set<int64_t> calls;        // teams that have invited him
    bool isCalled = false;  // the server has already arranged an invitation for him, or requests to join his team
    SAVED_AS("EmperorWar", requests, calls, isCalled);
};

namespace EmperorWarError {
enum : int {
    kNoTeams = 13518,
    kNotNow = 13521,
    kHasTeam = 13522,
    kFull = 13523,
    kNobody = 13524,
    kNotIn = 13525,
    kInMatch = 13526
};
}  // namespace EmperorWarError

constexpr int kEmperorWar = 2;  // a row of PlayTypeConfig
KingWarBtnState emperorWarState();

// --- the teams (EmperorWarTeams.cpp)
EmperorWar& emperorWarOf(Peer& peer);
std::vector<msg::kingwarteaminfo>& emperorTeams();  // this week's teams
msg::kingwarteaminfo* teamOf(int64_t roleId);       // null if he has no team
bool isFree(int64_t roleId);  // true if he may join a team: he has none, or he is the only member of his own
// Returns the server that the player sees beside this lord's name. A computer-controlled lord in a team has the server
// of the team's leader.
int serverOfFighter(Peer& peer, int64_t roleId);

// --- the fighting (EmperorWar.cpp)
// Returns the teams in the order of their ranking. Marks the teams and members that are out.
std::vector<msg::kingwarresultinfo> countTowns();
// True if the player fights in the war now, or has a team that will fight. He can't join a match then.
bool fightsForThrone(Peer& peer);
void leaveThrone(Peer& peer, const Realm::End& end);  // called when the player has won or lost
