#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The boss whom a legion calls with the points of its members' activity, and his hoard, from which they draw.
struct LegionActiveBossConfig : Table<LegionActiveBossConfig> {
    int id = 0;
    int open_level = 0;             // that a lord needs
    std::vector<int> active_point;  // for the first, second, third opening of a week
    int challenge_times = 0;
    std::vector<std::pair<int, int>> position_times;  // a post in the legion, its free draws
    std::vector<std::pair<int, int>> final_reward;    // for those who draw most
    // Seconds of the server's day: the fight; then free draws; then paid ones beside them.
    int open_time = 0, end_time = 0, yuanbao_cost_time = 0;
    int yuanbao_cost = 0;  // diamonds for a draw
    std::string name, image;
    int bgId = 0;                               // the battle's background
    std::vector<std::pair<int, int>> npcgroup;  // his six, of the server: army, number of the hero
    std::vector<int> open_title;                // posts that may call him
    int mail = 0;
    FIELDS(id, open_level, active_point, challenge_times, position_times, final_reward, open_time, end_time,
           yuanbao_cost_time, yuanbao_cost, name, image, bgId, npcgroup, open_title, mail);
};

// What lies in the hoard.
struct LegionActiveItemConfig : Table<LegionActiveItemConfig> {
    int id = 0;  // 100 x level of the hoard + place
    int reward_pool = 0;
    int item_id = 0, num = 0;  // what one draw gives
    int count = 0;             // so many times
    int weight = 0, if_rare = 0;
    FIELDS(id, reward_pool, item_id, num, count, weight, if_rare);
};

// The levels of the hoard.
struct LegionActivePoolConfig : Table<LegionActivePoolConfig> {
    int id = 0;
    std::pair<int, int> pool_condition;  // members who fought, their damage
    std::vector<int> reward_id;
    FIELDS(id, pool_condition, reward_id);
};
