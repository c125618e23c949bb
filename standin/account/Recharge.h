#pragma once

#include <functional>
#include <vector>

#include "Sdk/ShopConfig.h"
#include "Server.h"

// What the lord pays, in yuan and in diamonds. The command "recharge 8" buys a product, by its row in ShopConfig: the
// packs of the recharge shop give diamonds; what another one gives its features add:
//
//   const Product cards({8, 9, 10}, [](Peer& peer, const ShopConfig& card) { ... });
//
// It runs once the purchase is counted and its diamonds are there, before the client hears of it.
struct Product {
    using Deliver = std::function<void(Peer&, const ShopConfig&)>;
    Product(const std::vector<int>& ids, Deliver deliver);
};

// On the day of this time and since then, from 0 ever. spend() counts the diamonds.
int64_t yuanPaidSince(Peer& peer, int64_t time = 0);
int64_t largestPaymentToday(Peer& peer);
int64_t diamondsSpentSince(Peer& peer, int64_t time = 0);
// The days with a recharge, by the numbers that serverDay() gives.
std::vector<int64_t> daysPaidSince(Peer& peer, int64_t time = 0);
void countDiamondsSpent(Peer& peer, int64_t diamonds);
