#pragma once

#include <optional>

#include "People.h"
#include "shared/contests/CompetitionTables.h"

// The results of the weekly tournament, for bets and for likes.

inline constexpr int kNoMatch = 14604;  // error code
inline constexpr int kWinsOfMatch = 3;  // won fights that decide a match of up to five fights
inline constexpr int kPlayersZone = 3;  // the zone of all players in the cross-server tournament

struct TournamentMatch {
    Lord first, second;
    int firstWins = 0, secondWins = 0;  // won fights
    bool isOver = false;
    const Lord& winner() const { return firstWins >= kWinsOfMatch ? first : second; }  // valid only if isOver
};
// `week`: server time at which the week begins.
TournamentMatch matchOf(CompetitionType type, int zone, int level, int index, int64_t week);
int64_t tournamentWeek(CompetitionType type);           // the latest week whose sixteen lords are known
const std::vector<int64_t>& lordsAbroad(int64_t week);  // lords of other servers, in a different order each week
// The latest champion of this server, and the week in which he won.
struct TournamentChampion {
    Lord lord;
    int64_t week = 0;
};
std::optional<TournamentChampion> tournamentChampion();  // null if the server is too young for tournaments
