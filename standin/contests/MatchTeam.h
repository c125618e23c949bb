#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Calendar.h"
#include "People.h"
#include "Server.h"
#include "proto/Match.pb.h"
#include "war/Realm.h"

// Who can be invited to the ranked match, and the lord's team if he is in one.
void describeTeam(Peer& peer, msg::msgs11200& out);
void answerMatchCall(Peer& peer, bool wasHeard);  // he has asked everybody into his team
nlohmann::json callForMatch(const Lord& lord);    // the same by a lord whom nobody plays
int matchTypeOf(int level);                       // of lords, a row of MatchingRoomConfig
// Leads its players to the map of their match.
void playMatch(const msg::msgroominfo& team);
msg::msgroominfo roomOfOne(Peer& peer);
Realm* matchOf(Peer& peer);  // that he fights now; null: none
void endMatch(Peer& peer, const Realm::End& end);
void drawMatch(Peer& peer);  // that couldn't go on
int matchesWonIn(Peer& peer, const Recurrence::Turn& season);
int scoreWonIn(Peer& peer, const Recurrence::Turn& time);  // those that cost some count for nothing
// What all matches of a player, or of another lord, come to.
void describeMatches(Peer& peer, msg::msgbattleinfo& out);
void describeMatches(const Lord& lord, msg::msgbattleinfo& out);
