#pragma once

#include <algorithm>

#include "items/Items.h"

// Takes the price of draws: the lord's tickets, and diamonds for the missing ones. Returns an error code like spend().
inline int spendTickets(Peer& peer, int ticket, int64_t price, int draws) {
    const int64_t held = std::min<int64_t>(countOf(peer, ticket), draws);
    ItemCounts cost;
    if (held > 0) cost.emplace_back(ticket, held);
    if (held < draws) cost.emplace_back(Item::diamond, (draws - held) * price);
    return spend(peer, cost);
}
