#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// ---------------------------------------------------------------- the common shops

// What the first, second ... paid refresh of a day takes in diamonds, and the favour that it gives.
struct StorePriceConfig : Table<StorePriceConfig> {
    int id = 0;
    int price1 = 0, price2 = 0, price3 = 0, price4 = 0;
    int favours1 = 0, favours2 = 0, favours3 = 0, favours4 = 0;
    FIELDS(id, price1, price2, price3, price4, favours1, favours2, favours3, favours4);
};

// Bands of lord levels, and the favour that opens the mystery shop in each.
template <class Row>
struct StoreLevelTable : Table<Row> {
    int id = 0, init_level = 0, last_level = 0, favour_limit = 0;
    std::vector<std::pair<int, int>> count1, count2;  // how the server draws the goods
    FIELDS(id, init_level, last_level, favour_limit, count1, count2);
};
struct JLevelConfig : StoreLevelTable<JLevelConfig> {};
struct ZLevelConfig : StoreLevelTable<ZLevelConfig> {};
struct BudoLevelConfig : StoreLevelTable<BudoLevelConfig> {};
struct MythicalAnimalsStoreLevelConfig : StoreLevelTable<MythicalAnimalsStoreLevelConfig> {};

// The goods among which the server draws those of the common and mystery shops. It tells all about a good when it has
// drawn one, so the client asks none of these rows.
template <class Row>
struct StoreGoodsTable : Table<Row> {
    int id = 0, item_id = 0, jc_id = 0, type = 0, count = 0, cost_id = 0, cost_count = 0, weight = 0;
    int favour = 0, discount = 0;
    FIELDS(named("order", id), item_id, jc_id, type, count, cost_id, cost_count, weight, favour, discount);
};
struct JStoreConfig : StoreGoodsTable<JStoreConfig> {};
struct JSecretStoreConfig : StoreGoodsTable<JSecretStoreConfig> {};
struct BudoScoreConfig : StoreGoodsTable<BudoScoreConfig> {};
struct BudoSecretStoreConfig : StoreGoodsTable<BudoSecretStoreConfig> {};
struct MythicalAnimalsStoreConfig : StoreGoodsTable<MythicalAnimalsStoreConfig> {};
struct MythicalAnimalSecretStoreConfig : StoreGoodsTable<MythicalAnimalSecretStoreConfig> {};

// ---------------------------------------------------------------- shops whose goods stand in a table

// The pavilions, by slot.
template <class Row>
struct StoreBaogeTable : Table<Row> {
    int id = 0, item_id = 0, count = 0, cost_id = 0, cost_count = 0, discount = 0;
    int cond_type = 0, cond_level = 0;  // what opens it: the level, the tier or the prestige, as the pavilion says
    FIELDS(named("shopping_order", id), item_id, count, cost_id, cost_count, discount, cond_type, cond_level);
};
struct JRareStoreConfig : StoreBaogeTable<JRareStoreConfig> {};
struct OfficeStoreConfig : StoreBaogeTable<OfficeStoreConfig> {};
struct PrestigeConfig : StoreBaogeTable<PrestigeConfig> {};

// The shops of the arenas and of the tournament.
struct ContestGoods {
    int id = 0, item_id = 0, item_num = 0, price_id = 0, price_num = 0;
    int buy_times = 1;  // allowed; 0 and below: as often as one likes
    int discount = 10;
    FIELDS(id, item_id, item_num, price_id, price_num, buy_times, discount);
};
struct ArenaCommonShopConfig : Table<ArenaCommonShopConfig>, ContestGoods {  // by slot
};
struct ArenaFirstShopConfig : Table<ArenaFirstShopConfig>, ContestGoods {  // by slot
    int need = 0;                                                          // the worst place that may buy it
    MORE_FIELDS(ContestGoods, need);
};
struct TopArenaCommonShopConfig : Table<TopArenaCommonShopConfig>, ContestGoods {};
struct TopArenaFirstShopConfig : Table<TopArenaFirstShopConfig>, ContestGoods {  // by slot
    int need = 0;
    std::string text;  // what one reads until then
    MORE_FIELDS(ContestGoods, need, text);
};
struct CompetitionShopConfig : Table<CompetitionShopConfig>, ContestGoods {
    int trench = 0, weight = 0;  // the slot, and how the server draws
    MORE_FIELDS(ContestGoods, trench, weight);
};

// A legion's shops, by the order of a good. The server tells item, count and price of what it has drawn.
template <class Row>
struct FamilyShopTable : Table<Row> {
    int id = 0, item_id = 0, item_num = 0, arise_weight = 0, discount = 0;
    std::vector<int> price;  // of the first, second ... purchase
    int num = 1;             // purchases allowed
    int money_id = 0;
    int position = 0;      // among the goods of the level shop
    int quality_type = 0;  // of the legion's hall, to buy it in the level shop
    int level = 0;         // of the lord, to buy it
    int common = 0;        // 1: all members share it
    FIELDS(id, item_id, item_num, arise_weight, discount, price, num, money_id, position, quality_type, level, common);
};
struct ContributionShopConfig : FamilyShopTable<ContributionShopConfig> {};
struct CommonShopConfig : FamilyShopTable<CommonShopConfig> {};
struct LevelShopConfig : FamilyShopTable<LevelShopConfig> {};
struct MilitaryShopConfig : FamilyShopTable<MilitaryShopConfig> {};
struct FundsShopConfig : FamilyShopTable<FundsShopConfig> {};

struct LordEquipShopConfig : Table<LordEquipShopConfig> {
    int id = 0, item_id = 0, item_num = 0, cost_id = 0, cost_num = 0;
    int level = 0;  // of the lord
    FIELDS(named("solt", id), item_id, item_num, cost_id, cost_num, level);
};

// ---------------------------------------------------------------- the universal store

// Its types, each with a few goods.
struct ShopMappingConfig : Table<ShopMappingConfig> {
    int id = 0;
    std::vector<int> shop_id;  // of ItemShopConfig
    std::string title;
    FIELDS(id, shop_id, title);
};
struct ItemShopConfig : Table<ItemShopConfig> {
    int id = 0, item_id = 0, num = 0, cost_id = 0;
    int limit = 0;                     // 0: none
    std::vector<int> price, discount;  // of the first, second ... purchase; the last one of all that follow
    FIELDS(id, item_id, num, cost_id, limit, price, discount);
};
