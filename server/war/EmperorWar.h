#pragma once

#include <set>
#include <vector>

#include "Server.h"
#include "proto/KingWarSignUp.pb.h"
#include "shared/war/WarCalendar.h"
#include "war/Realm.h"

// What this week's emperor war (皇帝战) stores for each player: his requests to join a team, and his invitations.
struct EmperorWarCalls {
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
EmperorWarCalls& emperorWarCallsOf(Peer& peer);
std::vector<msg::kingwarteaminfo>& emperorTeams();  // this week's teams
msg::kingwarteaminfo* teamOf(int64_t roleId);       // null if he has no team
bool isFree(int64_t roleId);  // true if he may join a team: he has none, or he is the only member of his own
// Returns the server that the player sees beside this lord's name. A computer-controlled lord in a team has the server
// of the team's leader.
int serverOfFighter(Peer& peer, int64_t roleId);

// --- the fighting (EmperorWar.cpp)
// Returns the teams in the order of their ranking, and marks the teams and members that are out. If there is no war
// now, it returns the result of the last one.
std::vector<msg::kingwarresultinfo> countTowns();
// During the fighting, true if the player takes part and isn't defeated. During the sign-up and the preparation, true
// if he is in a team with others. While this is true, he can't join a match.
bool fightsInEmperorWar(Peer& peer);
// Called every second after the player has won or lost, while he is on the map.
void leaveEmperorWar(Peer& peer, const Realm::End& end);
