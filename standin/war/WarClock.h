#pragma once

#include "WarWeek/WarCalendar.h"

// Where the server stands in the week of a war: a row of PlayTypeConfig.
int64_t openServerTime();
WarWeek warWeekOf(int playType);
WarPhase warPhaseOf(int playType);
int64_t timeThisWeek(const WeekTime& time);  // in server seconds
int64_t secondsUntil(const WeekTime& time);  // comes next
