#pragma once

#include <algorithm>

#include "items/Items.h"

// Takes the price of draws: tickets, and diamonds for those that are missing. Gives what spend() gives.
inline int spendTickets(Peer& peer, int ticket, int64_t price, int draws) {
    const int64_t held = std::min<int64_t>(countOf(peer, ticket), draws);
    ItemCounts cost;
    if (held > 0) cost.emplace_back(ticket, held);
    if (held < draws) cost.emplace_back(Item::diamond, (draws - held) * price);
    return spend(peer, cost);
}
