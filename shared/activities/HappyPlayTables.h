#pragma once

#include "shared/items/ItemTables.h"

// The slot roulettes: the items on their reels, and the reward boxes for the number of spins on a day.

struct OneArmItemConfig : Table<OneArmItemConfig> {
    int id = 0, activity_id = 0;
    int reel = 0;  // number of the reel, from 1
    std::pair<int, int> item;
    bool isExhibited = false;  // shown in the preview of the best prizes
    FIELDS(id, activity_id, named("position", reel), item, named("is_exhibition", isExhibited));
};
struct OneArmBoxConfig : Table<OneArmBoxConfig> {
    int id = 0, times = 0;
    ItemPairs reward;
    FIELDS(id, times, reward);
};
