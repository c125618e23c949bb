#pragma once

#include <cstdint>
#include <map>
#include <utility>

#include "Server.h"
#include "shared/items/StoreTables.h"

// What the shops (商店) of several features share: their error codes, the price, and the list of a lord's purchases.

namespace ShopError {
enum : int {
    kOtherGoods = 11305,
    kSoldOut = 11306,
    kNotYet = 11307
};
}  // namespace ShopError

// How often the player has bought goods, by row and item. If a row contains another item later, the player hasn't
// bought this one yet.
using Purchases = std::map<std::pair<int, int>, int>;
template <class Row>
std::pair<int, int> keyOf(const Row& row) {
    return {row.id, row.item_id};
}

// Takes the price of a purchase. Refuses the request if the lord can't pay.
void payPrice(Peer& peer, int itemId, int64_t count);

// Sells an offer of the tournament or the peak arena, and counts it in `purchases`.
void sellForContest(Peer& peer, const ContestGoods& row, Purchases& purchases);
