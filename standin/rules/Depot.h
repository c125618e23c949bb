#pragma once

#include "Server.h"

// Puts an item of the bag on a hero, 0 for none, and tells the player.
void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid);
// Gives the lord items and currencies by their types, and tells him.
using ItemCounts = std::vector<std::pair<int, int64_t>>;
void giveItems(Peer& peer, const ItemCounts& items);
