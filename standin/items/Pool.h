#pragma once

#include "battle/Fight.h"
#include "items/Items.h"

// What stages have in common: what they give, and who defends them.

// All that a pool of the table holds, as in boxes.
ItemCounts poolOf(int dropId);
// What a pack with it brings: so many of its entries by their weights, or all that it holds.
ItemCounts drawFromPool(int dropId);
// Some of it, by chance, as after a fight.
ItemCounts dropsOf(int dropId);
// Items of one type in one entry.
void addItems(ItemCounts& all, const ItemCounts& more);

// One of these ids; a greater weight makes it likelier.
int drawByWeight(const std::vector<std::pair<int, int>>& idsAndWeights);

// An army of data/FoeConfig.json, which says at its head who has which id.
FightSide foe(Peer& peer, int id);
FightSide foe(int id, int level = 1);  // the same for a lord of that level; most have one of their own
// What a victory is worth, 1 to 3: who keeps his men has all stars.
int starsFor(const msg::MSGReport& report);

template <class List>
void describe(const ItemCounts& items, List& list) {
    for (const auto& [id, count] : items) {
        auto& item = *list.Add();
        item.set_id(id);
        item.set_num(static_cast<int>(count));
    }
}
