#pragma once

#include "Depot/ItemTables.h"

// The wishing wheel of the beasts, the martial-way shop and the seven-day celebration.

struct AnimalsActivityConfig : Table<AnimalsActivityConfig> {
    int id = 0, ticket = 0;
    std::pair<int, int> price, priceOfTen;  // of a ticket that is missing, in a draw of one and of ten
    int max_lucky_count = 0;                // at which the bar is full
    ItemPairs support_reward;               // for a blessing
    static void bind(Columns<AnimalsActivityConfig>& c) {
        using Row = AnimalsActivityConfig;
        c("id", &Row::id)("cost_item", &Row::ticket)("onetime_cost", &Row::price)("tentime_cost", &Row::priceOfTen);
        c("max_lucky_count", &Row::max_lucky_count)("support_reward", &Row::support_reward);
    }
};

// The twelve prizes of each pool, in the order of the wheel.
struct AnimalsActivityItemConfig : Table<AnimalsActivityItemConfig> {
    int id = 0, pool = 0, item = 0, num = 0;
    bool isRare = false;
    static void bind(Columns<AnimalsActivityItemConfig>& c) {
        using Row = AnimalsActivityItemConfig;
        c("id", &Row::id)("reward_pool", &Row::pool)("item_id", &Row::item)("num", &Row::num);
        c("if_rare", &Row::isRare);
    }
};

// The boxes for luck.
struct AnimalsActivityLuckyConfig : Table<AnimalsActivityLuckyConfig> {
    int id = 0, lucky_count = 0;
    ItemPairs reward;
    static void bind(Columns<AnimalsActivityLuckyConfig>& c) {
        using Row = AnimalsActivityLuckyConfig;
        c("id", &Row::id)("lucky_count", &Row::lucky_count)("reward", &Row::reward);
    }
};

// The best prize of each pool, a beast.
struct AnimalsActivityMailConfig : Table<AnimalsActivityMailConfig> {
    int id = 0;
    ItemPairs reward;
    static void bind(Columns<AnimalsActivityMailConfig>& c) {
        c("id", &AnimalsActivityMailConfig::id)("lucky_reward", &AnimalsActivityMailConfig::reward);
    }
};

// The goods of the martial-way shop; the server sets their prices.
struct BudoShopConfig : Table<BudoShopConfig> {
    int id = 0, item = 0;
    static void bind(Columns<BudoShopConfig>& c) { c("id", &BudoShopConfig::id)("item", &BudoShopConfig::item); }
};

// For the places among those who spend most.
struct CelebrationCostRankConfig : Table<CelebrationCostRankConfig> {
    int id = 0, first = 0, last = 0;
    ItemPairs reward;
    static void bind(Columns<CelebrationCostRankConfig>& c) {
        using Row = CelebrationCostRankConfig;
        c("id", &Row::id)("mix_ranking", &Row::first)("max_ranking", &Row::last)("reward", &Row::reward);
    }
};

// For the first of each ranking of the celebration, by its activity.
struct CelebrationFirstPlayerConfig : Table<CelebrationFirstPlayerConfig> {
    int id = 0;
    ItemPairs reward;
    static void bind(Columns<CelebrationFirstPlayerConfig>& c) {
        c("id", &CelebrationFirstPlayerConfig::id)("reward", &CelebrationFirstPlayerConfig::reward);
    }
};
