#pragma once

#include <cstdint>

#include "Tournament/CompetitionTables.h"

// The week of both tournaments, worked out from their times. Plain functions of the time, which the stand-in server
// shares.
namespace CompetitionCalendar {

constexpr int kOwnEnd = 117, kCrossSignUp = 201, kCrossSelection = 202;  // rows of CompetitionTimeConfig
constexpr int kOpenDays = 21;                                            // of the server, before its first tournament

// A time of the week that began on `monday`. Seconds don't count.
constexpr int64_t timeOf(const WeekTime& time, int64_t monday) {
    const auto [weekday, hour, minute, second] = time;
    return monday + WarCalendar::convertToSecond({weekday, hour, minute, 0});
}

inline int64_t startOf(CompetitionType type, CompetitionState stage, int64_t monday) {
    return timeOf(CompetitionTimeConfig::of(type, stage)->start_time, monday);
}
inline int64_t endOf(CompetitionType type, CompetitionState stage, int64_t monday) {
    return timeOf(CompetitionTimeConfig::of(type, stage)->end_time, monday);
}

// The stage that all the world looks at. The many servers' sign-up goes on unseen during the own server's final, whose
// champion is on show whenever nothing else happens.
inline const CompetitionTimeConfig& rowAt(int64_t now) {
    const int64_t monday = WarCalendar::getMondayZeroTime(now);
    const CompetitionTimeConfig* found = CompetitionTimeConfig::find(kOwnEnd);
    for (const CompetitionTimeConfig& row : CompetitionTimeConfig::rows()) {
        if (row.id != kOwnEnd && row.id != kCrossSignUp && timeOf(row.start_time, monday) <= now &&
            now <= timeOf(row.end_time, monday))
            found = &row;
    }
    return *found;
}

constexpr bool isOldEnough(int64_t openServerTime, int64_t now) {
    return now >= openServerTime + kOpenDays * kDaySeconds;
}
// Whether this week's tournament has begun on a server that is old enough.
inline bool isOpen(CompetitionType type, int64_t openServerTime, int64_t now) {
    const auto first = type == CompetitionType::kOwn ? CompetitionState::kSignUp : CompetitionState::kSelection;
    return now >= startOf(type, first, WarCalendar::getMondayZeroTime(now)) && isOldEnough(openServerTime, now);
}

// --- the knockout: its levels are called by how many lords are left, 16, 8, 4 and 2

constexpr int kLevels[] = {16, 8, 4, 2};

enum class KnockoutPart {
    kBets,
    kArray,
    kFights
};
constexpr CompetitionState stageOf(int level, KnockoutPart part) {
    int stage = static_cast<int>(CompetitionState::kBaQiangCompetition) + static_cast<int>(part);
    for (int of = 16; of > level; of /= 2) stage += 3;
    return static_cast<CompetitionState>(stage);
}
// The level on which bets are taken; 0: none are.
constexpr int betLevelOf(CompetitionState stage) {
    for (const int level : kLevels) {
        if (stage == stageOf(level, KnockoutPart::kBets)) return level;
    }
    return 0;
}
// Whether who takes part may change his line-ups.
constexpr bool isArrayStage(CompetitionState stage) {
    for (const int level : kLevels) {
        if (stage == stageOf(level, KnockoutPart::kArray)) return true;
    }
    return stage == CompetitionState::kArray;
}

}  // namespace CompetitionCalendar
