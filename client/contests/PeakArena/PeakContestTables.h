#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Boxes for so many challenges in a day, and in a week.
struct DailyRewardConfig : Table<DailyRewardConfig> {
    int id = 0, frequency = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, frequency, reward);
};
struct WeeklyRewardConfig : Table<WeeklyRewardConfig> {
    int id = 0, frequency = 0;
    std::vector<std::pair<int, int>> reward;
    std::string name, tips;  // its title, and what is still asked for
    FIELDS(id, frequency, reward, name, tips);
};

// What the day's first, second ... paid refresh of the shop costs.
struct CommonShopRenovateConfig : Table<CommonShopRenovateConfig> {
    int id = 0, price_id = 0, cost = 0;
    FIELDS(named("frequency", id), price_id, cost);
};

// Which line-ups the defenders of the places from `top` to `lowest` hide; the first number of each entry.
struct TopArenaRankingConfig : Table<TopArenaRankingConfig> {
    int id = 0, top = 0, lowest = 0;
    std::vector<std::vector<int>> pocket_formation;
    FIELDS(id, top, lowest, pocket_formation);
    static bool isHidden(int rank, int troop);
};

// What the day's first, second ... purchase of a challenge costs in diamonds.
struct TopArenaTimesConfig : Table<TopArenaTimesConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(id, reset_cost);
};

// What the places from `max`, the best, to `min` earn.
struct TopArenaRewardConfig : Table<TopArenaRewardConfig> {
    int id = 0, max = 0, min = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, max, min, rewardlist);
};
// What a legion's place earns each member, if so many of them have a place of their own.
struct TopArenaLegionRewardConfig : Table<TopArenaLegionRewardConfig> {
    int id = 0, rank_number = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, rank_number, rewardlist);
};
