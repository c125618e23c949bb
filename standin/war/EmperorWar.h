#pragma once

#include <vector>

#include "Server.h"
#include "WarWeek/WarCalendar.h"
#include "proto/KingWarSignUp.pb.h"

// This week's war for the throne as one lord meets it.
struct EmperorWar {
    std::vector<msg::kingwarteaminfo> teams;
    std::vector<int64_t> requests;                  // the teams that he wants to join
    int64_t invited = 0;                            // the team that wants him
    bool isCalled = false;                          // somebody has asked him, or asks to join him
    std::vector<msg::kingwarresultinfo> standings;  // the teams by what they hold, since he was on the map
    KEPT("EmperorWar", teams, requests, invited, isCalled, standings);
};

enum EmperorWarError {
    kNoTeams = 13518,
    kNotNow = 13521,
    kHasTeam = 13522,
    kFull = 13523,
    kNobody = 13524,
    kNotIn = 13525
};

constexpr int kEmperorWar = 2;  // its row of PlayTypeConfig
KingWarBtnState emperorWarState();

// The teams (EmperorWarTeams.cpp)
EmperorWar& emperorWarOf(Peer& peer);
msg::kingwarteaminfo* teamOf(Peer& peer, int64_t roleId);  // null: he has none

// The fighting (EmperorWar.cpp)
void countTowns(Peer& peer);  // who is out, and what the others hold, as long as he is on the map
