#pragma once

#include "items/Items.h"

// Returns what the lord gets back for the growth of a piece of equipment or a treasure: when he recycles it (kReborn),
// or when another piece uses it as material (kEaten). The stars of an eaten treasure return nothing. Also deletes the
// piece's washing data.
enum class GrowthEnd {
    kReborn,
    kEaten
};
ItemCounts endGrowth(Peer& peer, const msg::msgbagitem& item, GrowthEnd end);
