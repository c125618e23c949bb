#pragma once

#include "Item/ItemTables.h"

// The slot roulettes: what their reels show, and boxes for the spins of a day.

struct OneArmItemConfig : Table<OneArmItemConfig> {
    int id = 0, activity_id = 0;
    int reel = 0;  // from 1
    std::pair<int, int> item;
    bool isExhibited = false;  // among the best
    FIELDS(id, activity_id, named("position", reel), item, named("is_exhibition", isExhibited));
};
struct OneArmBoxConfig : Table<OneArmBoxConfig> {
    int id = 0, times = 0;
    ItemPairs reward;
    FIELDS(id, times, reward);
};
