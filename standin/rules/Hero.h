#pragma once

#include "Server.h"

// All heroes. They wear what is in the bag, so the client has to know that first.
void sendHeroes(Peer& peer);
// One joins the lord.
void addHero(Peer& peer, int heroId);
