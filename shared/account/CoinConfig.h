#pragma once

#include "Metadatas/TableRows.h"

// How much gold (金币) a normal exchange brings, depending on the lord's level.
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

// The price in diamonds of the first, second, third … exchange of a day.
struct CoinPriceConfig : Table<CoinPriceConfig> {
    int id = 0, diamond = 0;
    FIELDS(named("times", id), named("gold", diamond));
};
