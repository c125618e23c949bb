#pragma once

#include "Depot/ItemTables.h"

// The wheel of the red heroes: the prizes of each pool, in the order of its places, and boxes for draws made.

struct RedHeroActivityItemConfig : Table<RedHeroActivityItemConfig> {
    int id = 0, pool = 0, item = 0, num = 0;
    bool isRare = false;
    FIELDS(id, named("reward_pool", pool), named("item_id", item), num, named("if_rare", isRare));
};
struct RedHeroCountRewardConfig : Table<RedHeroCountRewardConfig> {
    int id = 0, pool = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, named("reward_pool", pool), lucky_count, reward);
};
