#pragma once

#include <cstdint>

#include "shared/contests/CompetitionTables.h"

// The weekly schedule of both tournaments, computed from CompetitionTimeConfig. The functions don't use managers,
// because the development server calls them, too.
namespace CompetitionCalendar {

constexpr int kOwnEnd = 117, kCrossSignUp = 201, kCrossSelection = 202;  // rows of CompetitionTimeConfig
constexpr int kOpenDays = 21;                                            // minimum age of a server for tournaments

// Returns the server time of a weekly time in the week that begins at `monday`. Seconds are ignored.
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

// Returns the stage that players see at this time. Outside of all stages, this is kOwnEnd, which shows the champion of
// the own server. The sign-up for the cross-server tournament is never returned: it overlaps with the final of the own
// server's tournament.
inline const CompetitionTimeConfig& rowAt(int64_t now) {
    const int64_t monday = WarCalendar::getMondayZeroTime(now);
    auto found = CompetitionTimeConfig::find(kOwnEnd);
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
// True from the first visible stage of this week's tournament on, if the server is old enough.
inline bool isOpen(CompetitionType type, int64_t openServerTime, int64_t now) {
    const auto first = type == CompetitionType::kOwn ? CompetitionState::kSignUp : CompetitionState::kSelection;
    return now >= startOf(type, first, WarCalendar::getMondayZeroTime(now)) && isOldEnough(openServerTime, now);
}

// --- the knockout: a level is named after its number of lords, 16, 8, 4 or 2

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
// Returns the level on which players can bet in this stage, or 0.
constexpr int betLevelOf(CompetitionState stage) {
    for (const int level : kLevels) {
        if (stage == stageOf(level, KnockoutPart::kBets)) return level;
    }
    return 0;
}
// True for the stages after the sign-up in which participants can change their line-ups.
constexpr bool isArrayStage(CompetitionState stage) {
    for (const int level : kLevels) {
        if (stage == stageOf(level, KnockoutPart::kArray)) return true;
    }
    return stage == CompetitionState::kArray;
}

}  // namespace CompetitionCalendar
