#pragma once

#include "RewardItem.h"
#include "Util/FindIn.h"

// Merges entries with the same item id by adding their counts. The order of the first entries is kept.
inline RewardList sumRewards(const RewardList& rewards) {
    RewardList sums;
    for (const RewardItem& item : rewards) {
        if (RewardItem* known = findIn(sums, item.id, &RewardItem::id))
            known->count += item.count;
        else
            sums.push_back(item);
    }
    return sums;
}
