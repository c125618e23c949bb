#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The slots of the altar's shop, with the tier that opens each slot.
struct TerrAltarShopSlotConfig : Table<TerrAltarShopSlotConfig> {
    int id = 0, need_rank = 0;
    FIELDS(id, need_rank);
};

// The goods of the altar. The id is that of the item.
struct TerrAltarShopConfig : Table<TerrAltarShopConfig> {
    int id = 0;
    std::string name;
    int item_num = 1;              // number of items per purchase
    int price_type = 0;            // 1: gold, 2: diamonds
    std::vector<int> prop_price1;  // price of the first, second ... purchase
    int buy_num = 0;               // maximum number of purchases until the goods are replaced; 0: no limit
    FIELDS(id, name, item_num, price_type, prop_price1, buy_num);
};
