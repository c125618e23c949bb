#pragma once

#include "WarMap/LegionMapTables.h"
#include "WarWeek/EntrantTables.h"

// The tables of the rescue war.

struct RescueEmperorCityConfig : Table<RescueEmperorCityConfig>, WarCityRow {};
struct RescueCeilsConfig : Table<RescueCeilsConfig>, CityCeils {};

// Its phases, one after the other. The first ends when the fighting begins, the last with the war.
struct RescueEmperorTimeConfig : Table<RescueEmperorTimeConfig> {
    int id = 0;
    std::string name;
    int end_time = 0;  // seconds after the war's start
    FIELDS(id, name, end_time);
};

// Boxes for kills, those of each map level in an order of their own.
struct RescueEmperorBoxRewardConfig : Table<RescueEmperorBoxRewardConfig> {
    int id = 0, map_level = 0, order = 0;
    int64_t prestige_num = 0;  // soldiers that the player has killed
    WarRewards reward;
    FIELDS(id, map_level, order, prestige_num, reward);
};

struct RescueEmperorRuleConfig : Table<RescueEmperorRuleConfig> {
    int id = 0, paging_id = 0;
    std::string paging_name, paging_text;
    FIELDS(id, paging_id, paging_name, paging_text);
};

struct RescueEmperorRuleRewardConfig : Table<RescueEmperorRuleRewardConfig>, WarRankReward {
    int reward_type = 0;  // 1 soldiers killed, 2 squads beaten, 3 victories in a row, 4 legions
    MORE_FIELDS(WarRankReward, reward_type);
};
