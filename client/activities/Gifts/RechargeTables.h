#pragma once

#include <cstdint>

#include "Item/ItemTables.h"
#include "Util/FindIn.h"

// Rewards for recharging and for signing in.

// By the tier of the first recharge and the day since then.
struct FirstPayConfig : Table<FirstPayConfig> {
    int id = 0, activity_id = 0, tier = 0, day = 0;
    ItemPairs reward;
    FIELDS(id, activity_id, named("num", tier), day, reward);
    static constexpr int idOf(int tier, int day) { return 100 * tier + day; }
};

// For so many days with a recharge.
struct ContinuousPayConfig : Table<ContinuousPayConfig> {
    int id = 0, activity_id = 0, days = 0;
    std::pair<int, int> level_limit;
    ItemPairs reward, box;  // some days have one
    FIELDS(id, activity_id, named("pay_num", days), level_limit, named("everyday_reward", reward),
           named("extra_reward", box));
};

// Boxes for the diamonds that all players of the server spend together.
struct SeverConsumptionConfig : Table<SeverConsumptionConfig> {
    int id = 0;
    int64_t money = 0;
    ItemPairs reward;
    FIELDS(id, money, named("reward_list", reward));
};

// For one recharge a day. What the player has recharged before chooses among the rows of a day.
struct LimitRechargeConfig : Table<LimitRechargeConfig> {
    static const LimitRechargeConfig* of(int day, int64_t paidBefore) {
        return findIn(rows(), true, [=](const LimitRechargeConfig& row) {
            return row.day == day && row.min_money <= paidBefore && paidBefore <= row.max_money;
        });
    }

    int id = 0, day = 0, min_money = 0, max_money = 0;
    ItemPairs reward;
    FIELDS(id, day, min_money, max_money, reward);
};

// For each day of signing in; holders of these membership cards get twice as much.
struct DaySignConfig : Table<DaySignConfig> {
    int id = 0;
    std::pair<int, int> reward;
    std::vector<int> if_double;
    FIELDS(id, reward, if_double);
};

// The boxes for so many days of it.
struct CumulativeSignConfig : Table<CumulativeSignConfig> {
    int id = 0, days = 0;
    ItemPairs reward;
    FIELDS(id, days, reward);
};
