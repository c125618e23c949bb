#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Reward boxes that open after `frequency` challenges in a day or in a week.
struct DailyRewardConfig : Table<DailyRewardConfig> {
    int id = 0, frequency = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, frequency, reward);
};
struct WeeklyRewardConfig : Table<WeeklyRewardConfig> {
    int id = 0, frequency = 0;
    std::vector<std::pair<int, int>> reward;
    std::string name, tips;  // title of the box; condition as a text
    FIELDS(id, frequency, reward, name, tips);
};

// The price of the first, second, third … refresh of the shop. The count starts again at 22:00.
struct CommonShopRenovateConfig : Table<CommonShopRenovateConfig> {
    int id = 0, price_id = 0, cost = 0;
    FIELDS(named("frequency", id), price_id, cost);
};

// Which line-ups are hidden from challengers, for defenders with a rank from `top` to `lowest`. The first number of
// each entry in `pocket_formation` is the number of a line-up.
struct TopArenaRankingConfig : Table<TopArenaRankingConfig> {
    int id = 0, top = 0, lowest = 0;
    std::vector<std::vector<int>> pocket_formation;
    FIELDS(id, top, lowest, pocket_formation);
    static bool isHidden(int rank, int troop);
};

// The price in diamonds of the first, second, third … challenge that a player buys on a day.
struct TopArenaTimesConfig : Table<TopArenaTimesConfig> {
    int id = 0, reset_cost = 0;
    FIELDS(id, reset_cost);
};

// The rewards of the ranks from `max` (the best) to `min`.
struct TopArenaRewardConfig : Table<TopArenaRewardConfig> {
    int id = 0, max = 0, min = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, max, min, rewardlist);
};
// The rewards for the members of a legion, by the legion's rank (`id`). If fewer than `rank_number` members have a rank
// of their own, the legion gets the reward of a lower rank.
struct TopArenaLegionRewardConfig : Table<TopArenaLegionRewardConfig> {
    int id = 0, rank_number = 0;
    std::vector<std::pair<int, int>> rewardlist;
    FIELDS(id, rank_number, rewardlist);
};
