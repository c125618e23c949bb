#pragma once

#include "Metadatas/TableRows.h"

// What can be bought for money.
struct ShopConfig : Table<ShopConfig> {
    static constexpr int kDiamonds = 1;  // the type of the packs that the recharge shop lists
    int id = 0, type = 0;
    std::string name;
    double price = 0;         // in yuan
    int value = 0, more = 0;  // diamonds, and those that come on top
    int doubleCount = 0;      // so many purchases bring `value` on top
    int tripleCount = 0;      // behind the last rebate each one of so many purchases brings three times as much
    int heap = 0;             // above 0: counts for rebates
    FIELDS(id, type, name, price, value, more, doubleCount, tripleCount, heap);
};

// One recharge brings so many times as much once this much was recharged in all.
struct ExcessConfig : Table<ExcessConfig> {
    int id = 0, min_price = 0, max_price = 0, multipleCount = 0;
    FIELDS(id, min_price, max_price, multipleCount);
};
