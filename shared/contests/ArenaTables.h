#pragma once

#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The price in diamonds of the first, second, third … purchase of challenges on a day.
struct ArenaTimesConfig : Table<ArenaTimesConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(named("buy", id), reset_cost);
};

// The daily rewards of the ranks from `max` (the best) to `min`.
struct ArenaRewardConfig : Table<ArenaRewardConfig> {
    int id = 0, max = 0, min = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, max, min, rewardlist);
};
