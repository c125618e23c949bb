#pragma once

#include "Server.h"
#include "WarWeek/WarCalendar.h"

// Where the server stands in the week of a war: a row of PlayTypeConfig.
int64_t openServerTime();
WarWeek warWeekOf(int playType);
WarPhase warPhaseOf(int playType);
int64_t timeThisWeek(const WeekTime& time);  // in server seconds
int64_t secondsUntil(const WeekTime& time);  // comes next

// Times of a WorldRule: each week's, by a column of the war's row.
//
//   const WorldRule princes(endOf(kLegionWar), [] { appoint(firstLegions(2)); });
WorldRule::Time atTimeOf(int playType, WeekTime WarWeek::* column);
inline WorldRule::Time endOf(int playType) { return atTimeOf(playType, &WarWeek::fight_end_time); }
WorldRule::Time whileGrouping(int playType);  // from the sign-up's end until the fighting's, each minute
