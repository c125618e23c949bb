#pragma once

#include "Metadatas/TableRows.h"

// What can be bought for money.
struct ShopConfig : Table<ShopConfig> {
    int id = 0;
    std::string name;
    double price = 0;
    FIELDS(id, name, price);
};
