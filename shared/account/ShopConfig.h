#pragma once

#include "Metadatas/TableRows.h"

// The products that players buy with real money.
struct ShopConfig : Table<ShopConfig> {
    static constexpr int kDiamonds = 1;  // the type of the products in the recharge shop
    int id = 0, type = 0;
    std::string name;
    double price = 0;         // in yuan
    int value = 0, more = 0;  // diamonds, and the usual bonus
    int doubleCount = 0;      // for the first `doubleCount` purchases, the usual bonus is `value` instead of `more`
    // When no rebate is left, every time a player has bought the pack `tripleCount` times, his next purchase of the
    // pack brings three times as many diamonds. 0: never.
    int tripleCount = 0;
    int heap = 0;  // above 0: the price counts for the total recharge
    FIELDS(id, type, name, price, value, more, doubleCount, tripleCount, heap);
};

// A rebate (返利): when the total recharge reaches `min_price`, one recharge brings `multipleCount` times as many
// diamonds.
struct ExcessConfig : Table<ExcessConfig> {
    int id = 0, min_price = 0, max_price = 0, multipleCount = 0;
    FIELDS(id, min_price, max_price, multipleCount);
};
