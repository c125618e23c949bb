#pragma once

#include <optional>

#include "People.h"
#include "Tournament/CompetitionTables.h"

// The tournament as its week decides it, for whoever bets on it or honours its champions.

inline constexpr int kWinsOfMatch = 3;  // of five fights
inline constexpr int kPlayersZone = 3;  // among many servers

struct TournamentMatch {
    Lord first, second;
    bool isFirst = true;  // who wins
    int lost = 0;         // fights that he loses
    bool isOver = false;
    const Lord& winner() const { return isFirst ? first : second; }
};
// `week`: its Monday.
TournamentMatch matchOf(CompetitionType type, int zone, int level, int index, int64_t week);
int64_t tournamentWeek(CompetitionType type);  // the latest one whose sixteen are known
// Of this server, and since which week; nobody before its first tournament.
struct TournamentChampion {
    Lord lord;
    int64_t week = 0;
};
std::optional<TournamentChampion> tournamentChampion();
