#pragma once

#include <string>
#include <vector>

#include "shared/items/ItemTables.h"

// The difficulties of the daily copies. A difficulty opens when the lord's level is high enough and he has passed the
// difficulty with the previous id, if there is one.
struct StageDifficultyConfig : Table<StageDifficultyConfig> {
    static constexpr int kPassed = 100;  // percent of the progress with which a difficulty is passed

    int id = 0;
    int type = 0;   // the copy: id of a row in TeamCampaignConfig
    int bg_id = 1;  // id of the battlefield
    std::string difficulty_des, des, recommend;
    int level_limit = 1;        // minimum level of the lord
    int ranks = 1;              // number of line-ups
    ItemPairs drop_id1;         // the highest possible amounts; the real amounts depend on the progress
    std::vector<int> drop_id2;  // rows in DropConfig with further possible rewards
    FIELDS(id, type, bg_id, difficulty_des, des, recommend, level_limit, ranks, drop_id1, drop_id2);
};
