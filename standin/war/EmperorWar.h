#pragma once

#include <set>
#include <vector>

#include "Server.h"
#include "WarWeek/WarCalendar.h"
#include "proto/KingWarSignUp.pb.h"
#include "war/Realm.h"

// How a lord comes to a team in this week's war for the throne.
struct EmperorWar {
    std::vector<int64_t> requests;  // the teams that he wants to join
    std::set<int64_t> calls;        // the teams that want him
    bool isCalled = false;          // somebody has asked him, or asks to join him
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

constexpr int kEmperorWar = 2;  // its row of PlayTypeConfig
KingWarBtnState emperorWarState();

// The teams (EmperorWarTeams.cpp)
EmperorWar& emperorWarOf(Peer& peer);
std::vector<msg::kingwarteaminfo>& emperorTeams();  // this week's
msg::kingwarteaminfo* teamOf(int64_t roleId);       // null: he has none
bool isFree(int64_t roleId);                        // he may join one: he has none, or leads one alone
int serverOfFighter(Peer& peer, int64_t roleId);    // as the player sees it; whom nobody plays is of his leader's

// The fighting (EmperorWar.cpp)
std::vector<msg::kingwarresultinfo> countTowns();     // the teams by what they hold; notes who is out
bool fightsForThrone(Peer& peer);                     // now, or with a team that will; so he can't in a match
void leaveThrone(Peer& peer, const Realm::End& end);  // it is decided for him
