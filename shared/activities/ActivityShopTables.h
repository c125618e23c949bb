#pragma once

#include <vector>

#include "Metadatas/TableRows.h"

// The tables of the shops that open as activities.

struct ActivityGoods {
    int id = 0;
    int item_id = 0, item_num = 1;
    int money_type = 0;      // 1: diamonds, 2: the shop's own currency
    int num = 0;             // allowed purchases until the shop gets new goods; 0: no limit
    std::vector<int> price;  // prices of the first, second, ... purchase
    int min_lv = 0;          // the lord needs this level to buy the goods
    FIELDS(id, item_id, item_num, money_type, num, price, min_lv);
};
struct WestShopConfig : ActivityGoods, Table<WestShopConfig> {};
struct ScoreShopConfig : ActivityGoods, Table<ScoreShopConfig> {};

// Prices in diamonds for new goods at the western merchant (西域游商), for the first, second, ... time.
struct WestShopRefreshConfig : Table<WestShopRefreshConfig> {
    int id = 0, price = 0;
    FIELDS(id, price);
};

// The goods of the martial-way shop (武道商店). The server sends the current prices.
struct BudoShopConfig : Table<BudoShopConfig> {
    struct Step {
        // The price holds for copies `first` to `last` that all players together buy on a day. If `last` is -1, it has
        // no end.
        int first = 0, last = 0;
        int item = 0, price = 0, discount = 10;
        FIELDS(first, last, item, price, discount);
    };
    int id = 0, item = 0;
    std::vector<Step> num_price;
    FIELDS(id, item, num_price);
};
