/*
 * Turns a war's weekly schedule into server times and phases. The row in PlayTypeConfig is looked
 * up again on each call, and what a WorldRule gets is a function that maps a moment to the next
 * run after it. The command at the end steps through the phases with the same calendar.
 */
#include "war/WarClock.h"

#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "shared/war/PlayTypeConfig.h"

int64_t openServerTime() { return World::instance().openTime; }

WarWeek warWeekOf(int playType) {
    const auto row = PlayTypeConfig::find(playType);
    if (!row) return {};
    return *row;
}

WarPhase warPhaseOf(int playType) { return WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), now()); }

int64_t timeThisWeek(const WeekTime& time) {
    return WarCalendar::getMondayZeroTime(now()) + WarCalendar::convertToSecond(time);
}

int64_t secondsUntil(const WeekTime& time) {
    const int64_t left = timeThisWeek(time) - now();
    // A time that is exactly now counts as past and gives a whole week; one that was 100 s ago
    // gives a week less 100 s.
    return left + (left > 0 ? 0 : WarCalendar::kWeekSeconds);
}

WorldRule::Time atTimeOf(int playType, WeekTime WarWeek::* column) {
    return [=](int64_t after) {
        const auto row = PlayTypeConfig::find(playType);
        if (!row) return kNever;
        const int64_t time = WarCalendar::getMondayZeroTime(after) + WarCalendar::convertToSecond((*row).*column);
        return time + (time > after ? 0 : WarCalendar::kWeekSeconds);
    };
}

WorldRule::Time whileGrouping(int playType) {
    constexpr int kMinute = 60;
    return [begin = atTimeOf(playType, &WarWeek::sign_up_end_time), end = endOf(playType),
            minute = every(kMinute)](int64_t after) {
        const int64_t first = begin(after), last = end(after), soon = minute(after);
        // The next sign-up end lies beyond the next fight end only while the fighting is open.
        // With a sign-up end at 100 and a fight end at 400, a call with 50 gives 100, and one with
        // 200 gives the next minute.
        return first > last && soon < last ? soon : first;
    };
}

// war TYPE PHASE: lets time pass until one second after the beginning of this phase, or of the next phase if PHASE is
// 0.
static const Command war("war", [](Peer& peer, int playType, int phase) {
    if (phase < 0 || phase > static_cast<int>(KingWarBtnState::kEnd)) refuse(kNoCommand);
    const int64_t lastWeek = openServerTime() + warWeekOf(playType).open_day * kDaySeconds + WarCalendar::kWeekSeconds;
    const int64_t latest = std::max(now(), lastWeek) + 2 * WarCalendar::kWeekSeconds;
    int64_t time = now();
    WarPhase next = warPhaseOf(playType);
    // Each step asks for the phase at the end of the previous one. PHASE 0 stops after the first
    // step.
    do {
        time = next.endTime;
        if (time == 0 || time > latest) refuse(kNoCommand);  // this war has no such phase
        next = WarCalendar::phaseOf(warWeekOf(playType), openServerTime(), time);
    } while (phase > 0 && static_cast<int>(next.state) != phase);
    Command::run(peer, "pass " + std::to_string(time + 1 - now()));
});
