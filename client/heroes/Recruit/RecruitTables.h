#pragma once

#include <utility>

#include "Item/ItemTables.h"

// From when on the heroes of a country can be recruited; one of the conditions is enough.
struct CountryConfig : Table<CountryConfig> {
    int id = 0;
    int level = 0;                   // of the lord
    std::pair<int, int> card_num{};  // so many owned heroes of a country
    int day = 0;                     // of the role
    FIELDS(named("type", id), level, card_num, day);
};

struct RecruitPriceConfig : Table<RecruitPriceConfig> {
    int id = 0;  // an ExtractType
    std::pair<int, int> price{};
    FIELDS(id, price);
};

struct RecruitBoxConfig : Table<RecruitBoxConfig> {
    int id = 0, integral = 0;  // the score that it needs
    ItemPairs reward;
    FIELDS(id, integral, reward);
};
