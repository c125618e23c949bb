#pragma once

#include <cstdint>
#include <string>

// The game server's calendar: UTC+8, whatever the device's zone.
struct ServerDate {
    int year, month, day, hour, min, sec;
    int wday;  // 1 Sunday to 7 Saturday
    int yday;  // from 1

    explicit ServerDate(int64_t time);  // seconds since 1970-01-01 00:00 UTC
    int weekdayFromMonday() const { return (wday + 5) % 7 + 1; }
};

// Filled by the conversions of strftime: "%Y-%m-%d", "%H:%M:%S".
std::string serverdate(const char* format, int64_t time);

inline constexpr int64_t kDaySeconds = 86400;
// The number of the server's day, which begins at its midnight.
int64_t serverDay(int64_t time);
int64_t serverMidnight(int64_t time);  // that began the day of `time`
inline bool isSameDay(int64_t a, int64_t b) { return serverDay(a) == serverDay(b); }
