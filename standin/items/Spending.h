#pragma once

#include <cstdint>
#include <map>

#include "Fields.h"

// What the lord has spent today, by item; spend() counts it: peer.role().today<Spending>()
struct Spending {
    std::map<int, int64_t> sums;
    SAVED_AS("Spending", sums);
};
