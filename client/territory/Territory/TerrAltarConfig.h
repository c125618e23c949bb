#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"

// The slots of the altar's shop, and the tier at which the server opens each.
struct TerrAltarShopSlotConfig : Table<TerrAltarShopSlotConfig> {
    int id = 0, need_rank = 0;
    static void bind(Columns<TerrAltarShopSlotConfig>& c) {
        c("id", &TerrAltarShopSlotConfig::id)("need_rank", &TerrAltarShopSlotConfig::need_rank);
    }
};

// Its goods, by the item that is sold.
struct TerrAltarShopConfig : Table<TerrAltarShopConfig> {
    int id = 0;
    std::string name;
    int item_num = 1;              // that one purchase gives
    int price_type = 0;            // 1 gold, 2 diamonds
    std::vector<int> prop_price1;  // of the first, second ... purchase
    int buy_num = 0;               // how often they can be bought; 0: without a limit
    static void bind(Columns<TerrAltarShopConfig>& c) {
        using Row = TerrAltarShopConfig;
        c("id", &Row::id)("name", &Row::name)("item_num", &Row::item_num)("price_type", &Row::price_type);
        c("prop_price1", &Row::prop_price1)("buy_num", &Row::buy_num);
    }
};
