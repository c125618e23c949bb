#pragma once

#include <string>

#include "Server.h"

// The servers of the area. A player belongs to the server that he has chosen. The servers of computer-controlled lords
// depend on the player who sees them.

// Return the server of a lord or a legion. A player's legion is on his server. Other legions, and lords without a
// legion, get a server by their number: three of four are on the viewer's server.
int serverOf(Peer& viewer, int64_t roleId);
int serverOfLegion(Peer& viewer, int64_t legionId);
bool isOfAnotherServer(int64_t roleId);  // only for computer-controlled lords outside the players' legions
const std::string& serverName(int id);
