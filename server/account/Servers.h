#pragma once

#include <string>

#include "Server.h"

// The servers of the area. A player belongs to the server that he has chosen. The server of a computer-controlled lord
// can depend on the player who sees him.

// Return the server of a lord or a legion. A computer-controlled lord is on the server of his legion, and a player's
// legion is on the player's server. Other legions, and lords without a legion, get a server by their number: three of
// four are on the viewer's server.
int serverOf(Peer& viewer, int64_t roleId);
int serverOfLegion(Peer& viewer, int64_t legionId);
// For computer-controlled lords. Unlike serverOf(), this function ignores whether a player is in the lord's legion.
bool isOfAnotherServer(int64_t roleId);
const std::string& serverName(int id);
