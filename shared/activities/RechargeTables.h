#pragma once

#include <cstdint>

#include "Util/FindIn.h"
#include "shared/items/ItemTables.h"

// The tables of rewards for recharging, for spending and for the daily sign-in.

// Rewards for the first recharge (首充). Each tier has rewards for three days, beginning with the day on which the
// player reaches the tier.
struct FirstPayConfig : Table<FirstPayConfig> {
    int id = 0, activity_id = 0, tier = 0, day = 0;
    ItemPairs reward;
    FIELDS(id, activity_id, named("num", tier), day, reward);
    static constexpr int idOf(int tier, int day) { return 100 * tier + day; }
};

// Rewards for a number of days with a recharge (连续充值).
struct ContinuousPayConfig : Table<ContinuousPayConfig> {
    int id = 0, activity_id = 0, days = 0;
    std::pair<int, int> level_limit;
    ItemPairs reward, box;  // `box`: the content of the extra box; empty on most days
    FIELDS(id, activity_id, named("pay_num", days), level_limit, named("everyday_reward", reward),
           named("extra_reward", box));
};

// Rewards for the diamonds that all lords of the server spend together (全服消费).
struct SeverConsumptionConfig : Table<SeverConsumptionConfig> {
    int id = 0;
    int64_t money = 0;
    ItemPairs reward;
    FIELDS(id, money, named("reward_list", reward));
};

// Rewards for a single recharge on a day (单笔充值). Each day has two rows. The amount that the player recharged before
// this day selects one of them.
struct LimitRechargeConfig : Table<LimitRechargeConfig> {
    static Found<LimitRechargeConfig> of(int day, int64_t paidBefore) {
        return findIn(rows(), true, [=](const LimitRechargeConfig& row) {
            return row.day == day && row.min_money <= paidBefore && paidBefore <= row.max_money;
        });
    }

    int id = 0, day = 0, min_money = 0, max_money = 0;
    ItemPairs reward;
    FIELDS(id, day, min_money, max_money, reward);
};

// The daily sign-in rewards (每日签到).
struct DaySignConfig : Table<DaySignConfig> {
    int id = 0;
    std::pair<int, int> reward;
    std::vector<int> if_double;  // membership cards that double the reward; empty in all rows
    FIELDS(id, reward, if_double);
};

// The extra boxes for a number of days with a sign-in.
struct CumulativeSignConfig : Table<CumulativeSignConfig> {
    int id = 0, days = 0;
    ItemPairs reward;
    FIELDS(id, days, reward);
};
