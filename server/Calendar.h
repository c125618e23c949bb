#pragma once

#include <cstdint>
#include <optional>

// Something that takes place for all players at the same time and can repeat, for example a season or a festival. It
// begins and ends at midnight.
//
//   fromServerDay(1, 30, 30).at(now())->end     // end of the current season, if each season lasts 30 days
struct Recurrence {
    int64_t first = 0;  // server time of the first beginning
    int days = 0;       // duration
    int every = 0;      // days from one beginning to the next; 0 if it doesn't repeat

    struct Turn {
        int number = 1;
        int64_t begin = 0, end = 0;  // the first and the last second
    };
    // Returns the last turn that has begun, even if it is over; nothing before the first turn.
    std::optional<Turn> at(int64_t time) const;
    Turn turn(int number) const;
};

// `day` counts from the day on which the server opened, which is day 1.
Recurrence fromServerDay(int day, int days, int every = 0);
