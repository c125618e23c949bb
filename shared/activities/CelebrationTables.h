#pragma once

#include "shared/items/ItemTables.h"

// The tables of the seven-day celebration (七日庆典).

// The rewards for places in the spending ranking.
struct CelebrationCostRankConfig : Table<CelebrationCostRankConfig> {
    int id = 0, first = 0, last = 0;
    ItemPairs reward;
    FIELDS(id, named("mix_ranking", first), named("max_ranking", last), reward);
};

// The rewards for the leaders of the three rankings. The id is the activity id of the ranking.
struct CelebrationFirstPlayerConfig : Table<CelebrationFirstPlayerConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, reward);
};
