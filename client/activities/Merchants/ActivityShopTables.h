#pragma once

#include <vector>

#include "Metadatas/TableRows.h"

// The tables of the shops that open as activities.

struct ActivityGoods {
    int id = 0;
    int item_id = 0, item_num = 1;
    int money_type = 0;      // 1: diamonds, 2: the shop's own currency
    int num = 0;             // limit of purchases; 0: no limit
    std::vector<int> price;  // prices of the first, second, ... purchase
    int min_lv = 0;          // the lord's lowest level for these goods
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
        int first = 0, last = 0;  // number of purchases on the whole server; last = -1: no end
        int item = 0, price = 0, discount = 10;
        FIELDS(first, last, item, price, discount);
    };
    int id = 0, item = 0;
    std::vector<Step> num_price;
    FIELDS(id, item, num_price);
};
