#pragma once

#include "items/Items.h"

// Why the growth of an item ends: the lord resets the item (kReborn), or another item uses it as material (kEaten).
enum class GrowthEnd {
    kReborn,
    kEaten
};
// Returns what the lord gets back for the growth of a piece of equipment or a treasure. The stars of an eaten treasure
// return nothing.
ItemCounts growthOf(Peer& peer, const msg::msgbagitem& item, GrowthEnd end);
// Deletes the washing level of a piece of equipment whose growth has ended.
void endWashing(Peer& peer, int64_t uid);
