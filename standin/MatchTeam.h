#pragma once

#include "Server.h"
#include "proto/Match.pb.h"

// Who can be invited to the ranked match, and the lord's team if he is in one.
void describeTeam(Peer& peer, msg::msgs11200& out);
// Plays a match and tells, some seconds later, how it ended.
void playMatch(Peer& peer, const msg::msgroominfo& team);
bool isInMatch(Peer& peer);
