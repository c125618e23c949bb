#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "Util/ServerDate.h"

// Today's hours of what runs on some days of the week, or on each. Client and stand-in ask the same:
//
//   const auto window = DayWindow::today(row.week, row.open_time, row.close_time, now);
//   if (window && window->contains(now)) ...
struct DayWindow {
    int64_t from = 0, to = 0;  // server times

    // No window: it is another day's. Monday is 1; no weekdays mean every day. The times are seconds of the server's
    // day.
    static std::optional<DayWindow> today(const std::vector<int>& weekdays, int from, int to, int64_t now) {
        if (!weekdays.empty() && std::ranges::count(weekdays, ServerDate(now).weekdayFromMonday()) == 0) return {};
        const int64_t midnight = serverMidnight(now);
        return DayWindow{midnight + from, midnight + to};
    }

    bool contains(int64_t time) const { return from <= time && time <= to; }  // its last second, too
    bool operator==(const DayWindow&) const = default;
};
