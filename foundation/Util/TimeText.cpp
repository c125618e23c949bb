/*
 * Splits a number of seconds into days, hours, minutes and seconds and writes them as text.
 * Functions that take a format replace its letters in one shared helper, while the others join the
 * numbers with fixed signs or words. Dates and the daily update follow the server's calendar, not
 * the device's.
 */
#include "Util/TimeText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Util/ToText.h"

namespace {

std::string padded(int64_t value, bool twoDigits) {
    return (twoDigits && value >= 0 && value < 10 ? "0" : "") + std::to_string(value);
}

// Replaces the letters of a template by the numbers that `find` returns. A character stays if the number is negative.
template <class Find>
std::string fill(std::string_view format, bool twoDigits, Find find) {
    std::string text;
    // Goes byte by byte, which is fine for Chinese text: no byte of a longer UTF-8 character
    // equals an ASCII letter.
    for (const char c : format) {
        const int64_t value = find(c);
        // Days are never padded: 3 days and 4 hours in "D:H" give "3:04".
        text += value < 0 ? std::string(1, c) : padded(value, twoDigits && c != 'D');
    }
    return text;
}

bool isColonForm(std::string_view format) { return format.find(':') != std::string_view::npos; }

}  // namespace

DayTime getFormatDtime(int64_t seconds) {
    // A countdown that has run out stays at zero. 93784 seconds are 1 day, 2 hours, 3 minutes and
    // 4 seconds.
    seconds = std::max<int64_t>(0, seconds);
    return {seconds / kDaySeconds, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60};
}

// Hours go on beyond 24, and the seconds keep their fraction: 3725.5 gives 1, 2 and 5.5.
HourTime secondToHour(double seconds) {
    const double inHour = std::fmod(seconds, 3600);
    return {static_cast<int64_t>(seconds / 3600), static_cast<int64_t>(inHour / 60), std::fmod(inHour, 60)};
}

DayTime secondToDay(double seconds) {
    const auto days = static_cast<int64_t>(seconds / kDaySeconds);
    const double inDay = seconds - static_cast<double>(kDaySeconds * days);
    const auto hours = static_cast<int64_t>(inDay / 3600);
    // A minute that has begun counts in full, so 90 seconds are 2 minutes.
    return {days, hours, static_cast<int64_t>(std::ceil((inDay - 3600 * static_cast<double>(hours)) / 60))};
}

// There is no letter for days, so hours contain them: 90000 seconds in "H:M:S" are "25:00:00".
std::string formatTime(std::string_view format, int64_t seconds) {
    seconds = std::max<int64_t>(0, seconds);
    return fill(format, isColonForm(format), [seconds](char c) -> int64_t {
        return c == 'H' ? seconds / 3600 : c == 'M' ? seconds / 60 % 60 : c == 'S' ? seconds % 60 : -1;
    });
}

std::string formatShortTime(int64_t seconds) { return formatTime(seconds < 3600 ? "M:S" : "H:M:S", seconds); }

std::string formatDTime(std::string_view format, int64_t seconds) {
    const DayTime time = getFormatDtime(seconds);
    std::string shown(format);
    // Without a 'D', the second search starts at npos and finds nothing, so nothing is erased.
    const size_t day = shown.find('D'), next = shown.find_first_of("HMS", day);
    // On zero days, the 'D' and its unit go, up to the next letter: 7200 seconds in "D天H时" give
    // "2时".
    if (time.days == 0 && next != std::string::npos) shown.erase(day, next - day);
    return fill(shown, isColonForm(format), [&time](char c) -> int64_t {
        return c == 'D' ? time.days : c == 'H' ? time.hours : c == 'M' ? time.minutes : c == 'S' ? time.seconds : -1;
    });
}

std::string formatDate(std::string_view format, int64_t serverTime) {
    const ServerDate date(serverTime);
    // March is "3" in a format with 年 and "03" in any other. Case matters: 'm' is the month, 'M'
    // the minute.
    const bool isText = format.find("年") != std::string_view::npos;
    return fill(format, !isText, [&date](char c) -> int64_t {
        switch (c) {
            case 'y': return date.year;
            case 'm': return date.month;
            case 'd': return date.day;
            case 'H': return date.hour;
            case 'M': return date.min;
            case 'S': return date.sec;
            default: return -1;
        }
    });
}

std::string getFormatDtimeStr(int64_t seconds) {
    // From one day on, minutes and seconds are left out: 90000 gives "1天1时", 86399 gives
    // "23:59:59".
    return seconds >= kDaySeconds ? formatDTime("D天H时", seconds) : formatTime("H:M:S", seconds);
}

// Zero hours are left out, but zero minutes stay: 3600 without seconds is "1时0分".
std::string formatSecondInCn(double seconds, bool noSecond) {
    const HourTime time = secondToHour(seconds);
    return (time.hours > 0 ? std::to_string(time.hours) + "时" : "") + std::to_string(time.minutes) + "分" +
           (noSecond ? "" : toText(time.seconds) + "秒");
}

std::string secondToDayText(double seconds) {
    const DayTime time = secondToDay(seconds);
    return (time.days > 0 ? std::to_string(time.days) + "天" : "") + std::to_string(time.hours) + "时" +
           std::to_string(time.minutes) + "分";
}

// Unlike formatTime(), this doesn't pad the minutes.
std::string formatSecond(double seconds) {
    const HourTime time = secondToHour(seconds);
    return (time.hours > 0 ? std::to_string(time.hours) + ":" : "") + std::to_string(time.minutes) + ":" +
           toText(time.seconds);
}

bool isNeedDailyUpdate(int64_t last, int64_t now, int hour, int minute) {
    // Moving both times back by the update's time of day puts the change of day at that moment.
    // For an update at 5:00, 4:00 and 6:00 become 23:00 of the day before and 1:00, so an update
    // is due; at exactly 5:00 it is, too.
    const int64_t moment = hour * 3600 + minute * 60;
    return serverDay(now - moment) > serverDay(last - moment);
}
