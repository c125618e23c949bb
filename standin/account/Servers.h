#pragma once

#include <string>

#include "Server.h"

// The servers of the area. Who plays is of the one that he has chosen; all others are told apart as he sees them.

// A lord's: that of the players in his legion, of the viewer's own that of himself. A legion without any has one by its
// number, three of four the viewer's.
int serverOf(Peer& viewer, int64_t roleId);
int serverOfLegion(Peer& viewer, int64_t legionId);
bool isOfAnotherServer(int64_t roleId);  // for all but his own comrades, of one whom nobody plays
const std::string& serverName(int id);
