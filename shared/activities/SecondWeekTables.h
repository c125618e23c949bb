#pragma once

#include "shared/activities/ActivityRow.h"

// The tables of a lord's second week. The number of tokens of the first kind (欢乐锦球) in the bag opens rewards and
// exchanges. Exchanges cost tokens of the second kind (狂欢锦球).
inline constexpr int kSecondWeekKeyItemId1 = 277, kSecondWeekKeyItemId2 = 278;  // rows of ItemConfig

// The rewards for the leader of each day.
struct SecondWeekDayRankingConfig : ActivityRow, Table<SecondWeekDayRankingConfig> {
    int day = 0;
    std::string title;
    // What counts on that day, only read by the server. 0: the lord's level or match tier.
    ProgressType progress_type{};
    MORE_FIELDS(ActivityRow, day, title, progress_type);  // activity_id is the id of the ranking
};

struct SecondWeekReceiveConfig : ActivityRow, Table<SecondWeekReceiveConfig> {
    int happy_count = 0, rmb_count = 0;  // needed tokens in the bag, and recharged amount in yuan
    MORE_FIELDS(ActivityRow, happy_count, rmb_count);
};

struct SecondWeekExchangeConfig : ActivityExchangeRow, Table<SecondWeekExchangeConfig> {
    int happy_count = 0;
    ItemPairs cost;
    MORE_FIELDS(ActivityExchangeRow, named("times_limit", exchange_times), happy_count, cost);
};

struct SecondWeekRankingConfig : ActivityRankRow, Table<SecondWeekRankingConfig> {};
