#pragma once

#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The tables of the river tower (镇河塔).

// A floor. The ids are 1, 2, 3 and so on, without a gap.
struct TierRewardConfig : Table<TierRewardConfig> {
    int id = 0;
    int layer = 0;                                // number of its chapter
    std::vector<std::pair<int, int>> reward;      // for winning the fight
    std::vector<std::pair<int, int>> passreward;  // content of its box; empty: the floor has no box
    int icon = 0;                                 // the hero who guards the floor
    FIELDS(id, layer, reward, passreward, icon);
};

// The daily reward of a lord who had passed `min` to `max` floors by the end of the previous day. He takes either
// `reward` or, for `money` diamonds, `moneyreward`.
struct DayRewardConfig : Table<DayRewardConfig> {
    int id = 0, min = 0, max = 0;
    std::vector<std::pair<int, int>> reward, moneyreward;
    int money = 0;
    FIELDS(id, min, max, reward, moneyreward, money);
    // Returns the reward for this number of passed floors, or null if there is none.
    static const DayRewardConfig* findFor(int floors) {
        const DayRewardConfig* reward = nullptr;
        for (const DayRewardConfig& row : rows()) {
            if (row.min <= floors) reward = &row;
        }
        return reward;
    }
};

// The master's seat (塔主) of a chapter. Its holder gets `reward` every day.
struct TowerMasterConfig : Table<TowerMasterConfig> {
    int id = 0;
    std::vector<std::pair<int, int>> reward;
    int pass = 0;  // the floor that a player must pass before he can take the seat
    FIELDS(id, reward, pass);
};

// The reward for helping another lord in a room. Only the first row is used.
struct TowerAssistConfig : Table<TowerAssistConfig> {
    int id = 0;
    std::vector<std::pair<int, int>> reward;
    int order = 0;  // maximum number of rewards per day
    FIELDS(id, reward, order);
};
