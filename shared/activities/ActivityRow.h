#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shared/items/ItemTables.h"

// The columns that the reward tables of queue activities share. A table can add columns for its conditions. Several
// activities can use the same table.
struct ActivityRow {
    int id = 0;
    int activity_id = 0;  // 0: for all activities that use the table
    // The row is for lords whose level was in this range when they got the activity. 0: any level.
    std::pair<int, int> level_limit;
    int people = 0;  // number of places in a race
    ItemPairs reward;
    std::string desc;

    bool isSuitable(int activityId, int level) const;
    FIELDS(id, activity_id, level_limit, people, reward, desc);
};

// An exchange of items for other items, limited to a number of times.
struct ActivityExchangeRow : ActivityRow {
    int exchange_id = 0;  // id in TargetConfig
    int exchange_times = 1;
    MORE_FIELDS(ActivityRow, exchange_id, exchange_times);
};

// A chest that may be locked.
struct ActivityBoxRow : ActivityRow {
    // One number: the value that the activity's number must reach. Two numbers: how the chest is unlocked (0: not
    // locked, 1: with diamonds, higher: by a recharge), and the amount.
    std::vector<int> ulock;
    std::string icon;
    MORE_FIELDS(ActivityRow, ulock, icon);
};

// The reward for some places of a ranking.
struct ActivityRankRow : ActivityRow {
    int mix_ranking = 0, max_ranking = 0;
    MORE_FIELDS(ActivityRow, mix_ranking, max_ranking);
};
