#pragma once

#include "Server.h"

// All heroes. They wear what is in the bag, so the client has to know that first.
void sendHeroes(Peer& peer);
// One joins the lord. When he is there already, his pieces come in his place.
void addHero(Peer& peer, int heroId);

constexpr int pieceOf(int heroId) { return heroId + 10000; }
constexpr bool isHeroPiece(int typeId) { return typeId > 20000 && typeId < 30000; }
