#pragma once

#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The river tower.

// A floor, from 1 on without a gap.
struct TierRewardConfig : Table<TierRewardConfig> {
    int id = 0;
    int layer = 0;                                // its chapter
    std::vector<std::pair<int, int>> reward;      // for the fight
    std::vector<std::pair<int, int>> passreward;  // its box; empty: it has none
    int icon = 0;                                 // the hero who keeps it
    FIELDS(id, layer, reward, passreward, icon);
};

// What a day pays to who has won the floors from `min` to `max` before it, and more of it for diamonds.
struct DayRewardConfig : Table<DayRewardConfig> {
    int id = 0, min = 0, max = 0;
    std::vector<std::pair<int, int>> reward, moneyreward;
    int money = 0;
    FIELDS(id, min, max, reward, moneyreward, money);
    // For so many floors; null: there is nothing for them.
    static const DayRewardConfig* findFor(int floors) {
        const DayRewardConfig* reward = nullptr;
        for (const DayRewardConfig& row : rows()) {
            if (row.min <= floors) reward = &row;
        }
        return reward;
    }
};

// The seat of a chapter's master.
struct TowerMasterConfig : Table<TowerMasterConfig> {
    int id = 0;
    std::vector<std::pair<int, int>> reward;
    int pass = 0;  // the floor that a lord has to pass before he may take it
    FIELDS(id, reward, pass);
};

// The first row is for those who help others.
struct TowerAssistConfig : Table<TowerAssistConfig> {
    int id = 0;
    std::vector<std::pair<int, int>> reward;
    int order = 0;  // so often a day
    FIELDS(id, reward, order);
};
