#pragma once

#include "Item/ItemTables.h"

// The wishing wheels of the beasts and of the red heroes.

// A prize; those of a pool stand in the order of the wheel's places.
struct WishPrize {
    int id = 0, pool = 0, item = 0, num = 0;
    bool isRare = false;
    FIELDS(id, named("reward_pool", pool), named("item_id", item), num, named("if_rare", isRare));
};
struct AnimalsActivityItemConfig : WishPrize, Table<AnimalsActivityItemConfig> {};
struct RedHeroActivityItemConfig : WishPrize, Table<RedHeroActivityItemConfig> {};

struct AnimalsActivityConfig : Table<AnimalsActivityConfig> {
    int id = 0, ticket = 0;
    std::pair<int, int> price, priceOfTen;  // of a ticket that is missing, in a draw of one and of ten
    int max_lucky_count = 0;                // at which the bar is full
    ItemPairs support_reward;               // for a blessing
    FIELDS(id, named("cost_item", ticket), named("onetime_cost", price), named("tentime_cost", priceOfTen),
           max_lucky_count, support_reward);
};

// The boxes for luck.
struct AnimalsActivityLuckyConfig : Table<AnimalsActivityLuckyConfig> {
    int id = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, lucky_count, reward);
};

// The best prize of each pool, a beast, which the most devout lord gets at the end, too; and what the next ones get.
struct AnimalsActivityMailConfig : Table<AnimalsActivityMailConfig> {
    int id = 0;
    ItemPairs reward, common_reward;
    FIELDS(id, named("lucky_reward", reward), common_reward);
};

// The red heroes' boxes for draws made.
struct RedHeroCountRewardConfig : Table<RedHeroCountRewardConfig> {
    int id = 0, pool = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, named("reward_pool", pool), lucky_count, reward);
};
