#pragma once

#include "Server.h"

inline constexpr int kHighestTier = 25;

// The lord's place on the ladder of the ranked match, and the highest tier that he ever held.
struct Tier {
    int now = 0, highest = 0;
    int star = 0, score = 0;
    KEPT("Tier", now, highest, star, score);
};
Tier tierOf(Peer& peer);
// Tells the client, too.
void setTier(Peer& peer, int tier);
// What a match brought or cost: as much moves stars and tier.
void addScore(Peer& peer, int score);
int64_t seasonEnd();
