#pragma once

#include "shared/items/ItemTables.h"

// The tables of the war tower (战役塔).

// A floor. The ids are 1, 2, 3 and so on, without a gap.
struct DrumTowerConfig : Table<DrumTowerConfig> {
    int id = 0;
    ItemPairs first_reward;  // for passing the floor, once a week
    ItemPairs sweep_reward;
    int icon = 0;   // the hero who guards the floor
    ItemPairs NPC;  // not used by the client
    FIELDS(id, first_reward, sweep_reward, icon, NPC);
};

// A reward box for the number of sweeps in a week.
struct DrumTowerTaskConfig : Table<DrumTowerTaskConfig> {
    int id = 0;
    std::string describe;
    int time = 0;
    ItemPairs reward;
    FIELDS(id, describe, time, reward);
};

// The price of a sweep coupon in diamonds. It rises with the number of coupons that the lord has bought today.
struct SweepBuyConfig : Table<SweepBuyConfig> {
    static constexpr int kFree = 5;  // number of free coupons per day
    int id = 0;
    std::pair<int, int> times;  // the first and the last purchase of a day at this price; -1: no last one
    int price = 0;
    FIELDS(id, times, price);
    static int costOf(int bought, int count);  // price of `count` more coupons
};

// The limits of a lord per day: row 1 without the pack (冲塔特权), row 2 with it.
struct PlayerKindConfig : Table<PlayerKindConfig> {
    int id = 0;
    int assistant = 0;     // victories together with another lord
    int progress_max = 0;  // floors that he can pass
    FIELDS(id, assistant, progress_max);
};

// The reward for a place in the weekly ranking. The id is the place.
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
