#pragma once

#include "items/Items.h"

// What a piece of equipment or a treasure has grown by gives back most of its price when it begins anew or is eaten by
// another one. The stars of a treasure are the price there.
enum class GrowthEnd {
    kReborn,
    kEaten
};
ItemCounts endGrowth(Peer& peer, const msg::msgbagitem& item, GrowthEnd end);
