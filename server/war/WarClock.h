#pragma once

#include "Server.h"
#include "shared/war/WarCalendar.h"

// openServerTime() returns the server time at which the server opened. `playType` is the row of a war in
// PlayTypeConfig.
int64_t openServerTime();
WarWeek warWeekOf(int playType);
WarPhase warPhaseOf(int playType);
int64_t timeThisWeek(const WeekTime& time);  // server time in seconds
int64_t secondsUntil(const WeekTime& time);  // until this weekday and time come next

// Returns when a WorldRule runs: each week at a time of the war's schedule.
//
//   const WorldRule crown(endOf(kEmperorWar), decide);
WorldRule::Time atTimeOf(int playType, WeekTime WarWeek::* column);
inline WorldRule::Time endOf(int playType) { return atTimeOf(playType, &WarWeek::fight_end_time); }
WorldRule::Time whileGrouping(int playType);  // each minute from the end of the sign-up to the end of the fighting
