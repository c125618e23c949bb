#pragma once

#include <functional>
#include <vector>

#include "Server.h"
#include "shared/account/ShopConfig.h"

// Purchases for real money. The command "recharge 8" buys a product, a row of ShopConfig. The server adds the diamonds
// of the product. A feature that sells something else registers a Product:
//
//   const Product cards({kSilverCard}, [](Peer& peer, const ShopConfig& card) { ... });
//
// The function runs after the diamonds have been added, but before the client gets the message about the purchase.
// Without ids, it runs for all products, for example because the id is in a table.
struct Product {
    using Deliver = std::function<void(Peer&, const ShopConfig&)>;
    Product(const std::vector<int>& ids, Deliver deliver);
};

inline constexpr int kSilverCard = 8, kGoldCard = 9, kSupremeCard = 10;  // rows of ShopConfig

// yuanPaidSince() and diamondsSpentSince() return what the player has paid or spent since the beginning of the day that
// contains the server time `time`. With 0, all days count.
int64_t yuanPaidSince(Peer& peer, int64_t time = 0);
int64_t largestPaymentToday(Peer& peer);
int64_t diamondsSpentSince(Peer& peer, int64_t time = 0);
// Returns the days with a payment, as numbers of serverDay().
std::vector<int64_t> daysPaidSince(Peer& peer, int64_t time = 0);
void countDiamondsSpent(Peer& peer, int64_t diamonds);
