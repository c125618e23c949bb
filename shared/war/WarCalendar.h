#pragma once

#include <cstdint>
#include <tuple>

#include "Fields.h"
#include "Util/ServerDate.h"

// Calculates the phases of the weekly wars. The functions depend only on their parameters, so the development server
// uses them, too.
//
//   const WarPhase phase = WarCalendar::phaseOf(row, openServerTime, now);

using WeekTime = std::tuple<int, int, int, int>;  // weekday (Monday is 1), hour, minute, second

// The phases of a war, in the order of time.
enum class KingWarBtnState {
    kNotStart = 0,
    kPreView = 1,
    kSignUp = 2,   // members of legions register; for the emperor war, teams form
    kPrepare = 3,  // the server chooses the opponents of each legion; the teams can't change any more
    kFight = 4,
    kEnd = 5  // the results are shown
};

// A finer division into phases, for functions that need it, such as EntrantManager::getFightTime().
enum class EntrantState {
    kNotStart = 0,
    kPreView = 1,
    kEntrant = 2,
    kCheerOrDeclare = 3,
    kGroup = 4,
    kInFight = 5,
    kFinish = 6
};

// The dates of a war within one week. A phase is skipped if it ends before the previous phase.
struct WarWeek {
    int open_day = 0;  // the first preview is at least this many days after the day on which the server opened
    WeekTime preview_start_time, preview_end_time;
    // phaseOf() ignores sign_up_start_time: the registration begins when the preview ends.
    WeekTime sign_up_start_time, sign_up_end_time;
    WeekTime create_group;
    WeekTime fight_start_time, fight_end_time;
    WeekTime button_disappear_time;
    FIELDS(open_day, preview_start_time, preview_end_time, sign_up_start_time, sign_up_end_time, create_group,
           fight_start_time, fight_end_time, button_disappear_time);
};

struct WarPhase {
    KingWarBtnState state = KingWarBtnState::kNotStart;
    int64_t endTime = 0;  // end of the phase; 0 until the game server has sent its opening date
};

namespace WarCalendar {

constexpr int64_t kWeekSeconds = 7 * kDaySeconds;

// Returns the seconds since Monday, 0:00.
constexpr int64_t convertToSecond(const WeekTime& time) {
    const auto [weekday, hour, minute, second] = time;
    return (weekday - 1) * kDaySeconds + hour * 3600 + minute * 60 + second;
}

inline int64_t getMondayZeroTime(int64_t time) {
    return serverMidnight(time) - (ServerDate(time).weekdayFromMonday() - 1) * kDaySeconds;
}

// Returns the earliest time at which the preview of a war can begin on this server.
inline int64_t openTimeOf(const WarWeek& war, int64_t openServerTime) {
    return (openServerTime > 0 ? serverMidnight(openServerTime) : 0) + war.open_day * kDaySeconds;
}

// Returns when the preview of the first war after the opening of the server begins.
inline int64_t firstPreviewOf(const WarWeek& war, int64_t openServerTime) {
    const int64_t openTime = openTimeOf(war, openServerTime);
    const int64_t preview = getMondayZeroTime(openTime) + convertToSecond(war.preview_start_time);
    return preview < openTime ? preview + kWeekSeconds : preview;
}

inline int64_t nextPreviewOf(const WarWeek& war, int64_t openServerTime, int64_t now) {
    const int64_t openTime = openTimeOf(war, openServerTime);
    if (now < openTime) return firstPreviewOf(war, openServerTime);
    const int64_t preview = getMondayZeroTime(now) + convertToSecond(war.preview_start_time);
    return preview < openTime || preview <= now ? preview + kWeekSeconds : preview;
}

inline WarPhase phaseOf(const WarWeek& war, int64_t openServerTime, int64_t now) {
    if (openServerTime <= 0 || war.fight_end_time == WeekTime()) return {};  // a war without dates never begins
    const int64_t monday = getMondayZeroTime(now);
    const int64_t preview = monday + convertToSecond(war.preview_start_time);
    if (now >= preview && preview >= openTimeOf(war, openServerTime)) {
        const std::pair<KingWarBtnState, const WeekTime&> ends[] = {{KingWarBtnState::kPreView, war.preview_end_time},
                                                                    {KingWarBtnState::kSignUp, war.sign_up_end_time},
                                                                    {KingWarBtnState::kPrepare, war.fight_start_time},
                                                                    {KingWarBtnState::kFight, war.fight_end_time},
                                                                    {KingWarBtnState::kEnd, war.button_disappear_time}};
        for (const auto& [state, end] : ends) {
            if (now < monday + convertToSecond(end)) return {state, monday + convertToSecond(end)};
        }
    }
    return {KingWarBtnState::kNotStart, nextPreviewOf(war, openServerTime, now)};
}

// Returns when the preview of the current war began, or when the next preview begins if no war is running.
inline int64_t previewOf(const WarWeek& war, int64_t openServerTime, int64_t now) {
    const WarPhase phase = phaseOf(war, openServerTime, now);
    return phase.state > KingWarBtnState::kNotStart ? getMondayZeroTime(now) + convertToSecond(war.preview_start_time)
                                                    : phase.endTime;
}

}  // namespace WarCalendar
