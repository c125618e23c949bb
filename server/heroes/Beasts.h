#pragma once

#include "Server.h"

// Gives a mythical beast to the lord and tells the client. Returns false if he already has the beast or if the id is
// unknown.
bool addBeast(Peer& peer, int beastId);
