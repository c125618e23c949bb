#pragma once

#include <cstdint>
#include <string>

#include "Util/ServerDate.h"

// Converts durations in seconds into days, hours, minutes and seconds, and into text.

struct DayTime {
    int64_t days = 0, hours = 0, minutes = 0, seconds = 0;
};
DayTime getFormatDtime(int64_t seconds);

// Hours can exceed 23. `seconds` includes the fraction.
struct HourTime {
    int64_t hours = 0, minutes = 0;
    double seconds = 0;
};
HourTime secondToHour(double seconds);
// Rounds up to full minutes: 3599 seconds return 0 hours and 60 minutes.
DayTime secondToDay(double seconds);

// Replaces H, M and S in the format: "H:M:S" with 3725 returns 01:02:05, "M:S" with 75 returns 01:15. Only formats with
// colons write numbers below 10 with a zero before them.
std::string formatTime(std::string_view format, int64_t seconds);
// Omits the hours if there are none: 04:59, 01:04:59.
std::string formatShortTime(int64_t seconds);
// Like formatTime(), and also replaces D with the days: "D天H时M分S秒", "D天H:M:S". The part with the days is omitted
// if there are none.
std::string formatDTime(std::string_view format, int64_t seconds);
// Replaces y, m, d, H, M and S with the date and time on the server: "y-m-d H:M:S". Formats with 年 write numbers below
// 10 without a zero: "y年m月d日" returns 2027年3月5日.
std::string formatDate(std::string_view format, int64_t serverTime);
// A countdown: 2天3时, or 03:04:05 on the last day.
std::string getFormatDtimeStr(int64_t seconds);

std::string formatSecondInCn(double seconds, bool noSecond = false);  // 1时2分5秒, 2分5秒
std::string secondToDayText(double seconds);                          // 1天1时2分, 1时2分
std::string formatSecond(double seconds);                             // 1:2:5, 2:5

// True if a daily reset at hour:minute took place between two server times.
bool isNeedDailyUpdate(int64_t last, int64_t now, int hour = 0, int minute = 0);
