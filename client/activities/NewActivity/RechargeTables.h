#pragma once

#include "Depot/ItemTables.h"

// Rewards for recharging and for signing in.

// By 100 x the tier of the first recharge + the day since then.
struct FirstPayConfig : Table<FirstPayConfig> {
    int id = 0, tier = 0, day = 0;
    ItemPairs reward;
    static void bind(Columns<FirstPayConfig>& c) {
        using Row = FirstPayConfig;
        c("id", &Row::id)("num", &Row::tier)("day", &Row::day)("reward", &Row::reward);
    }
};

// For so many days with a recharge.
struct ContinuousPayConfig : Table<ContinuousPayConfig> {
    int id = 0, activity_id = 0, days = 0;
    std::pair<int, int> level_limit;
    ItemPairs reward, box;  // some days have one
    static void bind(Columns<ContinuousPayConfig>& c) {
        using Row = ContinuousPayConfig;
        c("id", &Row::id)("activity_id", &Row::activity_id)("pay_num", &Row::days)("level_limit", &Row::level_limit);
        c("everyday_reward", &Row::reward)("extra_reward", &Row::box);
    }
};

// For one recharge a day. What the player has recharged before chooses among the rows of a day.
struct LimitRechargeConfig : Table<LimitRechargeConfig> {
    int id = 0, day = 0, min_money = 0, max_money = 0;
    ItemPairs reward;
    static void bind(Columns<LimitRechargeConfig>& c) {
        using Row = LimitRechargeConfig;
        c("id", &Row::id)("day", &Row::day)("min_money", &Row::min_money)("max_money", &Row::max_money);
        c("reward", &Row::reward);
    }
};

// For each day of signing in; holders of these membership cards get twice as much.
struct DaySignConfig : Table<DaySignConfig> {
    int id = 0;
    std::pair<int, int> reward;
    std::vector<int> if_double;
    static void bind(Columns<DaySignConfig>& c) {
        c("id", &DaySignConfig::id)("reward", &DaySignConfig::reward)("if_double", &DaySignConfig::if_double);
    }
};

// The boxes for so many days of it.
struct CumulativeSignConfig : Table<CumulativeSignConfig> {
    int id = 0, days = 0;
    ItemPairs reward;
    static void bind(Columns<CumulativeSignConfig>& c) {
        using Row = CumulativeSignConfig;
        c("id", &Row::id)("days", &Row::days)("reward", &Row::reward);
    }
};
