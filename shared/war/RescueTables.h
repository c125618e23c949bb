#pragma once

#include "shared/war/EntrantTables.h"
#include "shared/war/LegionMapTables.h"
#include "shared/war/MarchWay.h"

// The tables of the rescue war, and the costs of its marches.

struct RescueEmperorCityConfig : Table<RescueEmperorCityConfig>, WarCityRow {};
struct RescueCeilsConfig : Table<RescueCeilsConfig>, CityCeils {};

// The phases of the war, in the order of time. The first ends when the fights begin, the last with the war.
struct RescueEmperorTimeConfig : Table<RescueEmperorTimeConfig> {
    int id = 0;
    std::string name;
    int end_time = 0;  // in seconds since RescueMapManager::getStartTime()
    FIELDS(id, name, end_time);
};

// The boxes that a player gets for kills.
struct RescueEmperorBoxRewardConfig : Table<RescueEmperorBoxRewardConfig> {
    int id = 0, map_level = 0, order = 0;
    int64_t prestige_num = 0;  // number of soldiers that the player must kill
    WarRewards reward;
    FIELDS(id, map_level, order, prestige_num, reward);
};

struct RescueEmperorRuleConfig : Table<RescueEmperorRuleConfig> {
    int id = 0, paging_id = 0;
    std::string paging_name, paging_text;
    FIELDS(id, paging_id, paging_name, paging_text);
};

struct RescueEmperorRuleRewardConfig : Table<RescueEmperorRuleRewardConfig>, WarRankReward {
    int reward_type = 0;  // 1: killed soldiers, 2: defeated troops, 3: victories in a row, 4: legions
    MORE_FIELDS(WarRankReward, reward_type);
};

MarchCosts rescueMarchCosts();  // marches cost no food
