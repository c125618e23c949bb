#pragma once

#include <algorithm>

#include "Calendar.h"
#include "Server.h"

inline constexpr int kHighestTier = 25;

// The lord's place on the ladder of the ranked match, and the highest tier that he ever held.
struct Tier {
    int now = 0, highest = 0;
    int star = 0, score = 0;
    int season = 0, seasonHighest = 0;  // the latest that he saw, and his highest tier in it
    SAVED_AS("Tier", now, highest, star, score, season, seasonHighest);
    void rise() {
        highest = std::max(highest, now);
        seasonHighest = std::max(seasonHighest, now);
    }
};
Tier tierOf(Peer& peer);
// Tells the client, too.
void setTier(Peer& peer, int tier);
// What a match brought or cost: as much moves stars and tier.
void addScore(Peer& peer, int score);
Recurrence::Turn matchSeason();  // each is paid by letter when it ends
