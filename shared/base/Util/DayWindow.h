#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "Util/ServerDate.h"

// The time of the current day at which a feature is open. Features can open every day or on certain weekdays. The
// client and the development server both use this class:
//
//   const auto window = DayWindow::today(row.week, row.open_time, row.close_time, now);
//   if (window && window->contains(now)) ...
struct DayWindow {
    int64_t from = 0, to = 0;  // server time in seconds

    // Returns nothing if the feature isn't open today. Monday is 1, and an empty list of weekdays means every day.
    // `from` and `to` are seconds since the server's midnight.
    static std::optional<DayWindow> today(const std::vector<int>& weekdays, int from, int to, int64_t now) {
        if (!weekdays.empty() && std::ranges::count(weekdays, ServerDate(now).weekdayFromMonday()) == 0) return {};
        const int64_t midnight = serverMidnight(now);
        return DayWindow{midnight + from, midnight + to};
    }

    bool contains(int64_t time) const { return from <= time && time <= to; }  // including the last second
    bool operator==(const DayWindow&) const = default;
};
