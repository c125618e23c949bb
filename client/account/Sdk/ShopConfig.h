#pragma once

#include "Metadatas/TableRows.h"

// What can be bought for money.
struct ShopConfig : Table<ShopConfig> {
    int id = 0;
    std::string name;
    double price = 0;
    static void bind(Columns<ShopConfig>& c) {
        c("id", &ShopConfig::id)("name", &ShopConfig::name)("price", &ShopConfig::price);
    }
};
