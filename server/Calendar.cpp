/*
 * Numbers the turns of a repeating period from 1 and derives their first and last seconds.
 */
#include "Calendar.h"

#include "Server.h"
#include "Util/ServerDate.h"

// With every = 7, 15 days after first gives turn 3, even if it has ended.
std::optional<Recurrence::Turn> Recurrence::at(int64_t time) const {
    if (time < first) return std::nullopt;
    return turn(every > 0 ? static_cast<int>((time - first) / (every * kDaySeconds)) + 1 : 1);
}

Recurrence::Turn Recurrence::turn(int number) const {
    const int64_t begin = first + (number - 1) * every * kDaySeconds;
    return {number, begin, begin + days * kDaySeconds - 1};
}

Recurrence fromServerDay(int day, int days, int every) {
    return {serverMidnight(World::instance().openTime) + (day - 1) * kDaySeconds, days, every};
}
