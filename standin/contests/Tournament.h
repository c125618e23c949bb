#pragma once

#include <optional>

#include "People.h"
#include "Tournament/CompetitionTables.h"

// The tournament of each week, for whoever bets on it or honours its champions.

inline constexpr int kWinsOfMatch = 3;  // of five fights
inline constexpr int kPlayersZone = 3;  // among many servers

struct TournamentMatch {
    Lord first, second;
    int firstWins = 0, secondWins = 0;  // fights
    bool isOver = false;
    const Lord& winner() const { return firstWins >= kWinsOfMatch ? first : second; }  // once it is over
};
// `week`: its Monday.
TournamentMatch matchOf(CompetitionType type, int zone, int level, int index, int64_t week);
int64_t tournamentWeek(CompetitionType type);           // the latest one whose sixteen are known
const std::vector<int64_t>& lordsAbroad(int64_t week);  // of other servers; others come first each week
// Of this server, and since which week; nobody before its first tournament.
struct TournamentChampion {
    Lord lord;
    int64_t week = 0;
};
std::optional<TournamentChampion> tournamentChampion();
