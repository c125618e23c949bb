#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The war boxes (宝箱), the rewards of ranked matches.
struct WarBoxConfig : Table<WarBoxConfig> {
    int id = 0;
    std::string name, desc;
    int quality = 1, need_time = 0;           // need_time: length of the countdown in seconds
    int cost = 0;                             // diamonds to skip the countdown, independent of the remaining time
    int min_merit = 0, max_merit = 0;         // range of the merit in the box
    int card_total = 0;                       // total number of hero fragments in the box
    std::vector<int> card_quality, card_num;  // qualities of the fragments, and how many fragments of each quality
    FIELDS(id, name, desc, quality, need_time, cost, min_merit, max_merit, card_total, card_quality, card_num);
};
