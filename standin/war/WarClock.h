#pragma once

#include "Server.h"
#include "WarWeek/WarCalendar.h"

// The weekly schedule of a war. `playType` is the war's row in PlayTypeConfig.
int64_t openServerTime();
WarWeek warWeekOf(int playType);
WarPhase warPhaseOf(int playType);
int64_t timeThisWeek(const WeekTime& time);  // server time in seconds
int64_t secondsUntil(const WeekTime& time);  // until the next time in the week

// Returns when a WorldRule runs: each week at a time of the war's schedule.
//
//   const WorldRule princes(endOf(kLegionWar), [] { appoint(firstLegions(2)); });
WorldRule::Time atTimeOf(int playType, WeekTime WarWeek::* column);
inline WorldRule::Time endOf(int playType) { return atTimeOf(playType, &WarWeek::fight_end_time); }
WorldRule::Time whileGrouping(int playType);  // each minute from the end of the sign-up to the end of the fighting
