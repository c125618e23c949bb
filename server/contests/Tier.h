#pragma once

#include <algorithm>

#include "Calendar.h"
#include "Server.h"

inline constexpr int kHighestTier = 25;

// A player's tier in the ranked match (官职), and the highest tier that he ever had.
struct Tier {
    int now = 0, highest = 0;
    int star = 0, score = 0;
    int season = 0, seasonHighest = 0;  // the current season, and his highest tier in it
    SAVED_AS("Tier", now, highest, star, score, season, seasonHighest);
    void rise() {
        highest = std::max(highest, now);
        seasonHighest = std::max(seasonHighest, now);
    }
};
Tier tierOf(Peer& peer);
// Sets the player's tier and informs the client.
void setTier(Peer& peer, int tier);
// Adds the score of a match, which can be negative. The stars and the tier change with the score.
void addScore(Peer& peer, int score);
Recurrence::Turn matchSeason();  // the current season of the ranked match
