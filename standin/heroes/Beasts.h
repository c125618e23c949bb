#pragma once

#include "Server.h"

// A mythical beast joins the lord, and the client shows it. False when he has it already, or there is no such beast.
bool addBeast(Peer& peer, int beastId);
