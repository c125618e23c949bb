#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Calendar.h"
#include "People.h"
#include "Server.h"
#include "proto/Match.pb.h"
#include "war/Realm.h"

// Adds the player's friends, the other members of his legion, and his team for the ranked match if he is in one.
void describeTeam(Peer& peer, msg::msgs11200& out);
void answerMatchCall(Peer& peer, bool wasHeard);  // called after the player's public invitation in the chat
nlohmann::json callForMatch(const Lord& lord);    // public invitation by a computer-controlled lord
int matchTypeOf(int level);                       // row of MatchingRoomConfig for a lord's level
// Starts the match of a team.
void playMatch(const msg::msgroominfo& team);
msg::msgroominfo roomOfOne(Peer& peer);
Realm* matchOf(Peer& peer);  // the match that the player is in; null: none
void endMatch(Peer& peer, const Realm::End& end);
void drawMatch(Peer& peer);  // records a draw for a match that can't continue
int matchesWonIn(Peer& peer, const Recurrence::Turn& season);
// Score from matches in this time; matches that reduced his score don't count.
int scoreWonIn(Peer& peer, const Recurrence::Turn& time);
// Fills in the statistics of all matches of a player or a computer-controlled lord.
void describeMatches(Peer& peer, msg::msgbattleinfo& out);
void describeMatches(const Lord& lord, msg::msgbattleinfo& out);
