#pragma once

#include <vector>

#include "Metadatas/TableRows.h"

// When wars are fought, each week.
struct PlayTypeConfig : Table<PlayTypeConfig> {
    int id = 0;
    std::vector<int> fight_end_time;  // weekday (Monday is 1), hour, minute, second
    static constexpr const char* kName = "PlayTypeConfig";
    static void bind(Columns<PlayTypeConfig>& c) {
        c("id", &PlayTypeConfig::id)("fight_end_time", &PlayTypeConfig::fight_end_time);
    }
};
