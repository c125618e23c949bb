/*
 * Computes calendar dates and day numbers in UTC+8 by adding the offset to the time and then
 * calculating as if in UTC, so the time zone of the device has no influence.
 */
#include "Util/ServerDate.h"

#include <ctime>

namespace {
constexpr int64_t kZone = 8 * 3600;

std::tm calendarOf(int64_t time) {
    const std::time_t shifted = time + kZone;
    std::tm calendar{};
    gmtime_r(&shifted, &calendar);
    return calendar;
}
}  // namespace

ServerDate::ServerDate(int64_t time) {
    const std::tm c = calendarOf(time);
    year = c.tm_year + 1900;
    month = c.tm_mon + 1;
    day = c.tm_mday;
    hour = c.tm_hour;
    min = c.tm_min;
    sec = c.tm_sec;
    wday = c.tm_wday + 1;
    yday = c.tm_yday + 1;
}

std::string serverdate(const char* format, int64_t time) {
    const std::tm calendar = calendarOf(time);
    char text[128];
    return {text, std::strftime(text, sizeof text, format, &calendar)};
}

int64_t serverDay(int64_t time) {
    const int64_t shifted = time + kZone;
    // Rounds down before 1970, too, where a plain division would round towards zero: -1 becomes
    // day -1, not 0.
    return (shifted - (shifted % kDaySeconds + kDaySeconds) % kDaySeconds) / kDaySeconds;
}
int64_t serverMidnight(int64_t time) { return serverDay(time) * kDaySeconds - kZone; }
