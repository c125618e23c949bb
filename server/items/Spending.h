#pragma once

#include <cstdint>
#include <map>

#include "Fields.h"

// What the lord has spent today, by item id. spend() updates it. Use peer.role().today<Spending>() to read it.
struct Spending {
    std::map<int, int64_t> sums;
    SAVED_AS("Spending", sums);
};
