#pragma once

#include "Server.h"

// A hero joins the lord.
void addHero(Peer& peer, int heroId);
