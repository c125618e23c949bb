#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The slots of the altar's shop, and the tier at which the server opens each.
struct TerrAltarShopSlotConfig : Table<TerrAltarShopSlotConfig> {
    int id = 0, need_rank = 0;
    FIELDS(id, need_rank);
};

// Its goods, by the item that is sold.
struct TerrAltarShopConfig : Table<TerrAltarShopConfig> {
    int id = 0;
    std::string name;
    int item_num = 1;              // that one purchase gives
    int price_type = 0;            // 1 gold, 2 diamonds
    std::vector<int> prop_price1;  // of the first, second ... purchase
    int buy_num = 0;               // how often they can be bought; 0: without a limit
    FIELDS(id, name, item_num, price_type, prop_price1, buy_num);
};
