#pragma once

#include "shared/items/ItemTables.h"

// The tables of the wishing wheels: 神兽祈愿 for beasts and 魔将召唤 for red heroes.

// A prize. The rows of a pool are in the order of the wheel's places.
struct WishPrize {
    int id = 0, pool = 0, item = 0, num = 0;
    bool isRare = false;
    FIELDS(id, named("reward_pool", pool), named("item_id", item), num, named("if_rare", isRare));
};
struct AnimalsActivityItemConfig : WishPrize, Table<AnimalsActivityItemConfig> {};
struct RedHeroActivityItemConfig : WishPrize, Table<RedHeroActivityItemConfig> {};

struct AnimalsActivityConfig : Table<AnimalsActivityConfig> {
    int id = 0, ticket = 0;
    std::pair<int, int> price, priceOfTen;  // price of a missing ticket, for a single draw and for ten draws
    int max_lucky_count = 0;                // the highest luck that a lord can have
    ItemPairs support_reward;               // for blessing a lord
    FIELDS(id, named("cost_item", ticket), named("onetime_cost", price), named("tentime_cost", priceOfTen),
           max_lucky_count, support_reward);
};

// The reward boxes that luck opens.
struct AnimalsActivityLuckyConfig : Table<AnimalsActivityLuckyConfig> {
    int id = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, lucky_count, reward);
};

// `reward` is the main prize of each pool, a beast. At the end of the activity, the lord with the most devotion also
// gets it, and the second and third get `common_reward`.
struct AnimalsActivityMailConfig : Table<AnimalsActivityMailConfig> {
    int id = 0;
    ItemPairs reward, common_reward;
    FIELDS(id, named("lucky_reward", reward), common_reward);
};

// The reward boxes for the number of draws at the red heroes' wheel.
struct RedHeroCountRewardConfig : Table<RedHeroCountRewardConfig> {
    int id = 0, pool = 0, lucky_count = 0;
    ItemPairs reward;
    FIELDS(id, named("reward_pool", pool), lucky_count, reward);
};
