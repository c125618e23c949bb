#pragma once

#include "Item/ItemTables.h"

// The seven-day celebration.

// For the places among those who spend most.
struct CelebrationCostRankConfig : Table<CelebrationCostRankConfig> {
    int id = 0, first = 0, last = 0;
    ItemPairs reward;
    FIELDS(id, named("mix_ranking", first), named("max_ranking", last), reward);
};

// For the first of each ranking of the celebration, by its activity.
struct CelebrationFirstPlayerConfig : Table<CelebrationFirstPlayerConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, reward);
};
