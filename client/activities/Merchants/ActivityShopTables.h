#pragma once

#include <vector>

#include "Metadatas/TableRows.h"

// The goods of the shops that activities bring.

struct ActivityGoods {
    int id = 0;
    int item_id = 0, item_num = 1;
    int money_type = 0;      // 1 diamonds, 2 the shop's own money
    int num = 0;             // how often they can be bought; 0: without a limit
    std::vector<int> price;  // of the first, second ... purchase
    int min_lv = 0;          // the lord's level that opens them
    FIELDS(id, item_id, item_num, money_type, num, price, min_lv);
};
struct WestShopConfig : ActivityGoods, Table<WestShopConfig> {};
struct ScoreShopConfig : ActivityGoods, Table<ScoreShopConfig> {};

// What the western merchant takes for other goods, the first, second ... time.
struct WestShopRefreshConfig : Table<WestShopRefreshConfig> {
    int id = 0, price = 0;
    FIELDS(id, price);
};

// The goods of the martial-way shop. What they cost now, the server says.
struct BudoShopConfig : Table<BudoShopConfig> {
    struct Step {
        int first = 0, last = 0;  // of the purchases on the whole server; -1: all later ones
        int item = 0, price = 0, discount = 10;
        FIELDS(first, last, item, price, discount);
    };
    int id = 0, item = 0;
    std::vector<Step> num_price;
    FIELDS(id, item, num_price);
};
