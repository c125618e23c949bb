#pragma once

#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// What the day's first, second ... purchase of challenges costs in diamonds.
struct ArenaTimesConfig : Table<ArenaTimesConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(named("buy", id), reset_cost);
};

// What the places from `max`, the best, to `min` earn each day.
struct ArenaRewardConfig : Table<ArenaRewardConfig> {
    int id = 0, max = 0, min = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, max, min, rewardlist);
};
