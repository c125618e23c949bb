#pragma once

#include <cstdint>
#include <optional>

// What comes again and again, for everybody on the server at the same time: seasons, festivals. It begins and ends at
// midnight.
//
//   fromServerDay(1, 30, 30).at(now())->end     of seasons that follow each other since the server opened
struct Recurrence {
    int64_t first = 0;  // when it begins for the first time, in server seconds
    int days = 0;       // that it lasts
    int every = 0;      // days from one beginning to the next; 0: it comes once

    struct Turn {
        int number = 1;
        int64_t begin = 0, end = 0;  // its first and its last second
    };
    std::optional<Turn> at(int64_t time) const;  // the latest that has begun; nothing before the first
    Turn turn(int number) const;
};

// Counted from the day on which the server opened, which is 1.
Recurrence fromServerDay(int day, int days, int every = 0);
