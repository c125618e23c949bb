#pragma once

#include "Server.h"

inline constexpr int kHighestTier = 25;

// The lord's tier in the ranked match, from 1, and the highest that he ever held.
struct Tier {
    int now = 5, highest = 5;  // enough to reset heroes
};
Tier tierOf(Peer& peer);
// Tells the client, too.
void setTier(Peer& peer, int tier);
