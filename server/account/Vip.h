#pragma once

#include "Server.h"
#include "shared/account/VipConfig.h"

// Returns the value of a privilege: the best of the player's valid membership cards, or the value for players without a
// card. The lord's title of nobility can increase it.
double privilegeOf(Peer& peer, Privilege privilege);
// Returns the row of the player's highest valid card, or row 0 if he has none.
const VipConfig& cardOf(Peer& peer);
// Makes the card of this level (1 to 3) valid for thirty more days.
void addMembership(Peer& peer, int level);
