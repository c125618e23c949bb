#pragma once

#include <utility>

#include "shared/items/ItemTables.h"

// The conditions for recruiting the heroes of a country. One of them is enough.
struct CountryConfig : Table<CountryConfig> {
    int id = 0;
    int level = 0;                   // lord level
    std::pair<int, int> card_num{};  // a country, and how many of its heroes the player must own
    int day = 0;                     // day of the lord; he is created on day 1
    FIELDS(named("type", id), level, card_num, day);
};

// Returns the item id of the country's card pack (红将卡包), which contains a red hero.
constexpr int packOf(int country) { return 1015 + country; }

// The prices for recruiting.
struct RecruitPriceConfig : Table<RecruitPriceConfig> {
    int id = 0;  // an ExtractType
    std::pair<int, int> price{};
    FIELDS(id, price);
};

// The reward boxes (招募宝箱) for the score of today's special draws.
struct RecruitBoxConfig : Table<RecruitBoxConfig> {
    int id = 0, integral = 0;  // `integral`: the required score
    ItemPairs reward;
    FIELDS(id, integral, reward);
};
