#pragma once

#include <cstdint>
#include <string>

#include "Util/ServerDate.h"

// Spans of time in seconds, as numbers and as the player reads them.

struct DayTime {
    int64_t days = 0, hours = 0, minutes = 0, seconds = 0;
};
DayTime getFormatDtime(int64_t seconds);

// Hours beyond 23 stay hours; a fraction stays with the seconds.
struct HourTime {
    int64_t hours = 0, minutes = 0;
    double seconds = 0;
};
HourTime secondToHour(double seconds);
// Minutes are rounded up, so that a few seconds still count as one: 3599 seconds are 60 minutes.
DayTime secondToDay(double seconds);

// H, M and S of the template: "H:M:S" 3725 -> 01:02:05, "M:S" 75 -> 01:15. Only colon forms get two digits.
std::string formatTime(std::string_view format, int64_t seconds);
// As short as it can be, for what stands below a button: 04:59, 01:04:59.
std::string formatShortTime(int64_t seconds);
// D too, which never gets two digits: "D天H时M分S秒", "D天H:M:S". Within a day it is left out.
std::string formatDTime(std::string_view format, int64_t seconds);
// y, m, d, H, M and S of the server's calendar: "y-m-d H:M:S".
std::string formatDate(std::string_view format, int64_t serverTime);
// A countdown: 2天3时, and 03:04:05 on the last day.
std::string getFormatDtimeStr(int64_t seconds);

std::string formatSecondInCn(double seconds, bool noSecond = false);  // 1时2分5秒, 2分5秒
std::string secondToDayText(double seconds);                          // 1天1时2分, 1时2分
std::string formatSecond(double seconds);                             // 1:2:5, 2:5

// Whether the moment of the day at which something is renewed has passed between two server times.
bool isNeedDailyUpdate(int64_t last, int64_t now, int hour = 0, int minute = 0);
