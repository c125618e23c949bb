#pragma once

#include "RewardItem.h"
#include "Util/FindIn.h"

// Each item once, in the order of their first appearance, with all that there is of it.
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
