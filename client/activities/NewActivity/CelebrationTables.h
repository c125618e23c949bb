#pragma once

#include "Depot/ItemTables.h"

// The wishing wheel of the beasts, the martial-way shop and the seven-day celebration.

struct AnimalsActivityConfig : Table<AnimalsActivityConfig> {
    int id = 0, ticket = 0;
    std::pair<int, int> price, priceOfTen;  // of a ticket that is missing, in a draw of one and of ten
    int max_lucky_count = 0;                // at which the bar is full
    ItemPairs support_reward;               // for a blessing
    FIELDS(id, named("cost_item", ticket), named("onetime_cost", price), named("tentime_cost", priceOfTen),
           max_lucky_count, support_reward);
};

// The twelve prizes of each pool, in the order of the wheel.
struct AnimalsActivityItemConfig : Table<AnimalsActivityItemConfig> {
    int id = 0, pool = 0, item = 0, num = 0;
    bool isRare = false;
    FIELDS(id, named("reward_pool", pool), named("item_id", item), num, named("if_rare", isRare));
};

// The boxes for luck.
struct AnimalsActivityLuckyConfig : Table<AnimalsActivityLuckyConfig> {
    int id = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, lucky_count, reward);
};

// The best prize of each pool, a beast.
struct AnimalsActivityMailConfig : Table<AnimalsActivityMailConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, named("lucky_reward", reward));
};

// The goods of the martial-way shop. What they cost now, the server says.
struct BudoShopConfig : Table<BudoShopConfig> {
    struct Step {
        int first = 0, last = 0;  // of the purchases on the whole server; -1: all later ones
        int item = 0, price = 0, discount = 10;
        FIELDS(first, last, item, price, discount);
    };
    int id = 0, item = 0;
    std::vector<Step> num_price;
    FIELDS(id, item, num_price);
};

// For the places among those who spend most.
struct CelebrationCostRankConfig : Table<CelebrationCostRankConfig> {
    int id = 0, first = 0, last = 0;
    ItemPairs reward;
    FIELDS(id, named("mix_ranking", first), named("max_ranking", last), reward);
};

// For the first of each ranking of the celebration, by its activity.
struct CelebrationFirstPlayerConfig : Table<CelebrationFirstPlayerConfig> {
    int id = 0;
    ItemPairs reward;
    FIELDS(id, reward);
};
