#pragma once

#include "Activity/ActivityRows.h"

// The second week of a server. How many tokens of the first kind a lord holds opens rewards and exchanges; the second
// kind pays.
inline constexpr int kSecondWeekKeyItemId1 = 277, kSecondWeekKeyItemId2 = 278;

// What the day's best lord gets.
struct SecondWeekDayRankingConfig : ActivityRow, Table<SecondWeekDayRankingConfig> {
    int day = 0;
    std::string title;
    // For the server alone: what counts on that day; 0: the level, or the tier.
    ProgressType progress_type{};
    MORE_FIELDS(ActivityRow, day, title, progress_type);  // activity_id: the ranking
};

struct SecondWeekReceiveConfig : ActivityRow, Table<SecondWeekReceiveConfig> {
    int happy_count = 0, rmb_count = 0;  // tokens held; recharged, in yuan
    MORE_FIELDS(ActivityRow, happy_count, rmb_count);
};

struct SecondWeekExchangeConfig : ActivityExchangeRow, Table<SecondWeekExchangeConfig> {
    int happy_count = 0;
    ItemPairs cost;
    MORE_FIELDS(ActivityExchangeRow, named("times_limit", exchange_times), happy_count, cost);
};

struct SecondWeekRankingConfig : ActivityRankRow, Table<SecondWeekRankingConfig> {};
