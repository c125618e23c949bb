#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// ---------------------------------------------------------------- the common shops

// Prices of the first, second and following paid refreshes of a day in diamonds, and the favour that each gives. The
// number at the end of a column is the shop, see refreshOf().
struct StorePriceConfig : Table<StorePriceConfig> {
    int id = 0;
    int price1 = 0, price2 = 0, price3 = 0, price4 = 0;
    int favours1 = 0, favours2 = 0, favours3 = 0, favours4 = 0;
    FIELDS(id, price1, price2, price3, price4, favours1, favours2, favours3, favours4);
};

// The favour (好感度) that opens the mystery shop, by ranges of lord levels.
template <class Row>
struct StoreLevelTable : Table<Row> {
    int id = 0, init_level = 0, last_level = 0, favour_limit = 0;
    std::vector<std::pair<int, int>> count1, count2;  // not in use
    FIELDS(id, init_level, last_level, favour_limit, count1, count2);
};
struct JLevelConfig : StoreLevelTable<JLevelConfig> {};
struct ZLevelConfig : StoreLevelTable<ZLevelConfig> {};
struct BudoLevelConfig : StoreLevelTable<BudoLevelConfig> {};
struct MythicalAnimalsStoreLevelConfig : StoreLevelTable<MythicalAnimalsStoreLevelConfig> {};

// The items from which the server draws the offers of most common shops and of the mystery shops. The client doesn't
// read these tables, because the server sends all values of an offer.
template <class Row>
struct StoreGoodsTable : Table<Row> {
    int id = 0, item_id = 0, jc_id = 0, type = 0, count = 0, cost_id = 0, cost_count = 0, weight = 0;
    int favour = 0, discount = 0;
    FIELDS(named("order", id), item_id, jc_id, type, count, cost_id, cost_count, weight, favour, discount);
};
struct JStoreConfig : StoreGoodsTable<JStoreConfig> {};
struct MeritStoreConfig : StoreGoodsTable<MeritStoreConfig> {};  // the war merit shop (战功商店)
struct RelicStoreConfig : StoreGoodsTable<RelicStoreConfig> {};  // the relics shop (遗迹商店)
struct JSecretStoreConfig : StoreGoodsTable<JSecretStoreConfig> {};
struct BudoScoreConfig : StoreGoodsTable<BudoScoreConfig> {};
struct BudoSecretStoreConfig : StoreGoodsTable<BudoSecretStoreConfig> {};
struct MythicalAnimalsStoreConfig : StoreGoodsTable<MythicalAnimalsStoreConfig> {};
struct MythicalAnimalSecretStoreConfig : StoreGoodsTable<MythicalAnimalSecretStoreConfig> {};

// ---------------------------------------------------------------- shops with a table of their items

// The items of the pavilions, by slot.
template <class Row>
struct StoreBaogeTable : Table<Row> {
    int id = 0, item_id = 0, count = 0, cost_id = 0, cost_count = 0, discount = 0;
    // Condition that unlocks the item: lord level, tier in ranked matches or fame level, depending on the pavilion.
    int cond_type = 0, cond_level = 0;
    FIELDS(named("shopping_order", id), item_id, count, cost_id, cost_count, discount, cond_type, cond_level);
};
struct JRareStoreConfig : StoreBaogeTable<JRareStoreConfig> {};
struct OfficeStoreConfig : StoreBaogeTable<OfficeStoreConfig> {};
struct PrestigeConfig : StoreBaogeTable<PrestigeConfig> {};

// The items in the shops of the arenas and of the tournament.
struct ContestGoods {
    int id = 0, item_id = 0, item_num = 0, price_id = 0, price_num = 0;
    int buy_times = 1;  // allowed purchases, in some shops per day or week; 0 or less: unlimited
    int discount = 10;
    FIELDS(id, item_id, item_num, price_id, price_num, buy_times, discount);
};
struct ArenaCommonShopConfig : Table<ArenaCommonShopConfig>, ContestGoods {  // the id is the slot
};
struct ArenaFirstShopConfig : Table<ArenaFirstShopConfig>, ContestGoods {  // the id is the slot
    int need = 0;  // worst arena rank with which the item can be bought
    MORE_FIELDS(ContestGoods, need);
};
struct TopArenaCommonShopConfig : Table<TopArenaCommonShopConfig>, ContestGoods {};
struct TopArenaFirstShopConfig : Table<TopArenaFirstShopConfig>, ContestGoods {  // the id is the slot
    int need = 0;
    std::string text;  // shown until the player meets the condition
    MORE_FIELDS(ContestGoods, need, text);
};
struct CompetitionShopConfig : Table<CompetitionShopConfig>, ContestGoods {
    int trench = 0, weight = 0;  // the slot; the weight isn't in use
    MORE_FIELDS(ContestGoods, trench, weight);
};

// The items of the legion's shops, by the number of the offer. The server sends item, count and price of each offer.
template <class Row>
struct FamilyShopTable : Table<Row> {
    int id = 0, item_id = 0, item_num = 0, arise_weight = 0, discount = 0;
    std::vector<int> price;  // a price for each purchase; the development server always uses the first
    int num = 1;             // allowed purchases per day
    int money_id = 0;
    int position = 0;      // place in the list of the level shop
    int quality_type = 0;  // required level of the legion's council hall in the level shop
    int level = 0;         // required lord level
    int common = 0;        // 1: all members of the legion buy from the same stock
    FIELDS(id, item_id, item_num, arise_weight, discount, price, num, money_id, position, quality_type, level, common);
};
struct ContributionShopConfig : FamilyShopTable<ContributionShopConfig> {};
struct CommonShopConfig : FamilyShopTable<CommonShopConfig> {};
struct LevelShopConfig : FamilyShopTable<LevelShopConfig> {};
struct MilitaryShopConfig : FamilyShopTable<MilitaryShopConfig> {};
struct FundsShopConfig : FamilyShopTable<FundsShopConfig> {};

struct LordEquipShopConfig : Table<LordEquipShopConfig> {
    int id = 0, item_id = 0, item_num = 0, cost_id = 0, cost_num = 0;
    int level = 0;  // required lord level
    FIELDS(named("solt", id), item_id, item_num, cost_id, cost_num, level);
};

// ---------------------------------------------------------------- small shops (GeneralStorePanel)

// The small shops, each with a few items.
struct ShopMappingConfig : Table<ShopMappingConfig> {
    int id = 0;
    std::vector<int> shop_id;  // ids of rows in ItemShopConfig
    std::string title;
    FIELDS(id, shop_id, title);
};
struct ItemShopConfig : Table<ItemShopConfig> {
    int id = 0, item_id = 0, num = 0, cost_id = 0;
    int limit = 0;  // purchases per day; 0: unlimited
    // Price and discount of the first, second and following purchases of a day. The last value is valid for all further
    // purchases.
    std::vector<int> price, discount;
    FIELDS(id, item_id, num, cost_id, limit, price, discount);
};
