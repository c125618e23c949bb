/*
 * Sets up nine activities as constants, each with its id and the span for which its tasks count.
 */
#include "Activities.h"

// The activities whose tasks stand in OpenTaskConfig.

namespace {

using Tasks = Activity::Tasks;

// Only this one has a window, and only seasonRecharge a number of days.
const Activity goals({.id = 9, .window = firstDays(7), .tasks = Tasks::Ever});
const Activity newYear({.id = 19, .tasks = Tasks::Today});
const Activity lanterns({.id = 21, .tasks = Tasks::Today});
const Activity secondWeek({.id = 57, .tasks = Tasks::Ever});
const Activity spending({.id = 70, .tasks = Tasks::WhileItRuns});
const Activity dailyRecharge({.id = 71, .tasks = Tasks::Today});
const Activity seasonRecharge({.id = 116, .days = 30, .tasks = Tasks::WhileItRuns});
const Activity daily({.id = 122, .tasks = Tasks::Today});
const Activity kingTrial({.id = 123, .tasks = Tasks::Today});

}  // namespace
