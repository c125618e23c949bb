#pragma once

#include <utility>

#include "Depot/ItemTables.h"

// From when on the heroes of a country can be recruited; one of the conditions is enough.
struct CountryConfig : Table<CountryConfig> {
    int id = 0;
    int level = 0;                   // of the lord
    std::pair<int, int> card_num{};  // so many owned heroes of a country
    int day = 0;                     // of the role
    static void bind(Columns<CountryConfig>& c) {
        c("type", &CountryConfig::id)("level", &CountryConfig::level);
        c("card_num", &CountryConfig::card_num)("day", &CountryConfig::day);
    }
};

struct RecruitPriceConfig : Table<RecruitPriceConfig> {
    int id = 0;  // an ExtractType
    std::pair<int, int> price{};
    static void bind(Columns<RecruitPriceConfig>& c) {
        c("id", &RecruitPriceConfig::id)("price", &RecruitPriceConfig::price);
    }
};

struct RecruitBoxConfig : Table<RecruitBoxConfig> {
    int id = 0, integral = 0;  // the score that it needs
    ItemPairs reward;
    static void bind(Columns<RecruitBoxConfig>& c) {
        c("id", &RecruitBoxConfig::id)("integral", &RecruitBoxConfig::integral)("reward", &RecruitBoxConfig::reward);
    }
};
