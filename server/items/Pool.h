#pragma once

#include "battle/Fight.h"
#include "items/Items.h"

// Functions for features with fights and rewards: item pools (DropConfig) and the armies of
// server/data/FoeConfig.json.

// Returns all items of a pool.
ItemCounts poolOf(int dropId);
// Draws as many items as the pool's `num` says, by their weights. Returns all items if `num` is 0.
ItemCounts drawFromPool(int dropId);
// Decides for each item by its own chance whether it is in the result.
ItemCounts dropsOf(int dropId);
// Adds `more` to `all`. Counts of the same item are added up.
void addItems(ItemCounts& all, const ItemCounts& more);

// Returns one of the ids, or 0 for an empty list. Ids with a greater weight are more likely.
int drawByWeight(const std::vector<std::pair<int, int>>& idsAndWeights);

// Returns an army of server/data/FoeConfig.json. The beginning of that file explains the ids.
FightSide foe(Peer& peer, int id);
FightSide foe(int id, int level = 1);  // the same for a lord of this level; it matters only for armies without a level
// Returns the stars for a victory, 1 to 3: the more soldiers are left, the more stars.
int starsFor(const msg::MSGReport& report);

template <class List>
void describe(const ItemCounts& items, List& list) {
    for (const auto& [id, count] : items) {
        auto& item = *list.Add();
        item.set_id(id);
        item.set_num(static_cast<int>(count));
    }
}
