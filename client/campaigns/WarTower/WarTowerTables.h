#pragma once

#include "Item/ItemTables.h"

// The war tower.

// A floor, from 1 on without a gap.
struct DrumTowerConfig : Table<DrumTowerConfig> {
    int id = 0;
    ItemPairs first_reward;  // for the first victory of a week
    ItemPairs sweep_reward;
    int icon = 0;   // the hero who keeps it
    ItemPairs NPC;  // for the server alone
    FIELDS(id, first_reward, sweep_reward, icon, NPC);
};

// A box for the sweeps of a week.
struct DrumTowerTaskConfig : Table<DrumTowerTaskConfig> {
    int id = 0;
    std::string describe;
    int time = 0;
    ItemPairs reward;
    FIELDS(id, describe, time, reward);
};

// What a coupon costs in diamonds, by how many were bought that day.
struct SweepBuyConfig : Table<SweepBuyConfig> {
    static constexpr int kFree = 5;  // coupons that a lord is given each day
    int id = 0;
    std::pair<int, int> times;  // the first and the last purchase at this price; -1: all that follow
    int price = 0;
    FIELDS(id, times, price);
    static int costOf(int bought, int count);  // of so many more
};

// What a lord may do in a day: row 1 without the pack, row 2 with it.
struct PlayerKindConfig : Table<PlayerKindConfig> {
    int id = 0;
    int assistant = 0;     // fights beside others
    int progress_max = 0;  // floors
    FIELDS(id, assistant, progress_max);
};

// What a place in the ranking of a week brings, from the first on.
struct TowerPassRewardConfig : Table<TowerPassRewardConfig> {
    int id = 0;
    ItemPairs gift;
    FIELDS(id, gift);
};

inline int SweepBuyConfig::costOf(int bought, int count) {
    int cost = 0;
    for (int purchase = bought + 1; purchase <= bought + count; ++purchase) {
        for (const SweepBuyConfig& step : rows()) {
            if (step.times.second >= 0 && step.times.second < purchase) continue;
            cost += step.price;
            break;
        }
    }
    return cost;
}
