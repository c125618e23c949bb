#pragma once

#include "Metadatas/TableRows.h"

// The gold of one exchange, by the lord's level.
struct CoinConfig : Table<CoinConfig> {
    int id = 0, minLevel = 0, maxLevel = 0, coin = 0;
    static void bind(Columns<CoinConfig>& c) {
        c("id", &CoinConfig::id)("min_lv", &CoinConfig::minLevel)("max_lv", &CoinConfig::maxLevel)("coin",
                                                                                                   &CoinConfig::coin);
    }
};

// What the day's first, second ... exchange costs, in diamonds.
struct CoinPriceConfig : Table<CoinPriceConfig> {
    int id = 0, diamond = 0;
    static void bind(Columns<CoinPriceConfig>& c) {
        c("times", &CoinPriceConfig::id)("gold", &CoinPriceConfig::diamond);
    }
};
