#pragma once

#include <cstdint>
#include <string>

// A date and time in the time zone of the game server (UTC+8), whatever the time zone of the device.
struct ServerDate {
    int year, month, day, hour, min, sec;
    int wday;  // 1 (Sunday) to 7 (Saturday)
    int yday;  // day of the year, from 1

    explicit ServerDate(int64_t time);  // seconds since 1970-01-01 00:00 UTC
    int weekdayFromMonday() const { return (wday + 5) % 7 + 1; }
};

// Formats a time like strftime: "%Y-%m-%d", "%H:%M:%S".
std::string serverdate(const char* format, int64_t time);

inline constexpr int64_t kDaySeconds = 86400;
// Returns the number of days since 1970-01-01. Days begin at the server's midnight.
int64_t serverDay(int64_t time);
int64_t serverMidnight(int64_t time);  // the midnight at which the day of `time` began
inline bool isSameDay(int64_t a, int64_t b) { return serverDay(a) == serverDay(b); }
