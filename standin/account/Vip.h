#pragma once

#include "Server.h"
#include "Vip/VipConfig.h"

// What the lord may do: as everybody, or as the best of the membership cards that run for him.
double privilegeOf(Peer& peer, Privilege privilege);
// The row of his highest card; 0, which is everybody's, without one.
const VipConfig& cardOf(Peer& peer);
// A card of this level, from 1 to 3, runs thirty days more.
void addMembership(Peer& peer, int level);
