#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The activity boss of a legion and the rules for his reward pool. The table has one row.
struct LegionActiveBossConfig : Table<LegionActiveBossConfig> {
    int id = 0;
    int open_level = 0;             // required lord level
    std::vector<int> active_point;  // activity points for the first, second and third summoning of a week
    int challenge_times = 0;
    std::vector<std::pair<int, int>> position_times;  // number of free draws for each post in the legion
    std::vector<std::pair<int, int>> final_reward;    // for the member with the most draws
    // In seconds since midnight, server time. The boss can be fought from open_time to end_time. Then free draws begin,
    // and paid draws at yuanbao_cost_time.
    int open_time = 0, end_time = 0, yuanbao_cost_time = 0;
    int yuanbao_cost = 0;  // price of a paid draw in diamonds
    std::string name, image;
    int bgId = 0;                               // background of the battle
    std::vector<std::pair<int, int>> npcgroup;  // his six heroes; not used
    std::vector<int> open_title;                // posts that can summon him
    int mail = 0;
    FIELDS(id, open_level, active_point, challenge_times, position_times, final_reward, open_time, end_time,
           yuanbao_cost_time, yuanbao_cost, name, image, bgId, npcgroup, open_title, mail);
};

// The rewards in the pool.
struct LegionActiveItemConfig : Table<LegionActiveItemConfig> {
    int id = 0;  // 100 x level of the pool + place
    int reward_pool = 0;
    int item_id = 0, num = 0;  // what one draw returns
    int count = 0;             // how often the reward can be drawn
    int weight = 0, if_rare = 0;
    FIELDS(id, reward_pool, item_id, num, count, weight, if_rare);
};

// The levels of the reward pool.
struct LegionActivePoolConfig : Table<LegionActivePoolConfig> {
    int id = 0;
    std::pair<int, int> pool_condition;  // required number of fighters and their total damage
    std::vector<int> reward_id;
    FIELDS(id, pool_condition, reward_id);
};
