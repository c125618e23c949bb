#pragma once

#include "Metadatas/TableRows.h"

// The gold of one exchange, by the lord's level.
struct CoinConfig : Table<CoinConfig> {
    int id = 0, minLevel = 0, maxLevel = 0, coin = 0;
    FIELDS(id, named("min_lv", minLevel), named("max_lv", maxLevel), coin);

    static int coinAt(int level) {
        int gold = 0;
        for (const CoinConfig& row : rows()) {
            gold = row.coin;
            if (level <= row.maxLevel) break;
        }
        return gold;
    }
};

// What the day's first, second ... exchange costs, in diamonds.
struct CoinPriceConfig : Table<CoinPriceConfig> {
    int id = 0, diamond = 0;
    FIELDS(named("times", id), named("gold", diamond));
};
