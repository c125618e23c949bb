#pragma once

#include "Server.h"

// Puts an item of the bag on a hero, 0 for none, and tells the player.
void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid);
// Gives the lord what a column of the client's tables holds, and tells him.
void giveItems(Peer& peer, const std::string& table, int id, const char* column);
