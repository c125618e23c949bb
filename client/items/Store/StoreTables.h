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
    static void bind(Columns<StorePriceConfig>& c) {
        using Row = StorePriceConfig;
        c("id", &Row::id)("price1", &Row::price1)("price2", &Row::price2)("price3", &Row::price3);
        c("price4", &Row::price4)("favours1", &Row::favours1)("favours2", &Row::favours2);
        c("favours3", &Row::favours3)("favours4", &Row::favours4);
    }
};

// Bands of lord levels, and the favour that opens the mystery shop in each.
template <class Row>
struct StoreLevelTable : Table<Row> {
    int id = 0, init_level = 0, last_level = 0, favour_limit = 0;
    std::vector<std::pair<int, int>> count1, count2;  // how the server draws the goods
    static void bind(Columns<Row>& c) {
        c("id", &Row::id)("init_level", &Row::init_level)("last_level", &Row::last_level);
        c("favour_limit", &Row::favour_limit)("count1", &Row::count1)("count2", &Row::count2);
    }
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
    static void bind(Columns<Row>& c) {
        c("order", &Row::id)("item_id", &Row::item_id)("jc_id", &Row::jc_id)("type", &Row::type);
        c("count", &Row::count)("cost_id", &Row::cost_id)("cost_count", &Row::cost_count)("weight", &Row::weight);
        c("favour", &Row::favour)("discount", &Row::discount);
    }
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
    static void bind(Columns<Row>& c) {
        c("shopping_order", &Row::id)("item_id", &Row::item_id)("count", &Row::count)("cost_id", &Row::cost_id);
        c("cost_count", &Row::cost_count)("discount", &Row::discount);
        c("cond_type", &Row::cond_type)("cond_level", &Row::cond_level);
    }
};
struct JRareStoreConfig : StoreBaogeTable<JRareStoreConfig> {};
struct OfficeStoreConfig : StoreBaogeTable<OfficeStoreConfig> {};
struct PrestigeConfig : StoreBaogeTable<PrestigeConfig> {};

// The shops of the arenas and of the tournament.
struct ContestGoods {
    int id = 0, item_id = 0, item_num = 0, price_id = 0, price_num = 0;
    int buy_times = 1;  // allowed; 0 and below: as often as one likes
    int discount = 10;
};
template <class Row>
struct ContestShopTable : Table<Row>, ContestGoods {
    static Columns<Row>& bindGoods(Columns<Row>& c) {
        c("id", &Row::id)("item_id", &Row::item_id)("item_num", &Row::item_num)("price_id", &Row::price_id);
        return c("price_num", &Row::price_num)("buy_times", &Row::buy_times)("discount", &Row::discount);
    }
    static void bind(Columns<Row>& c) { bindGoods(c); }
};
struct ArenaCommonShopConfig : ContestShopTable<ArenaCommonShopConfig> {  // by slot
};
struct ArenaFirstShopConfig : ContestShopTable<ArenaFirstShopConfig> {  // by slot
    int need = 0;                                                       // the worst place that may buy it
    static void bind(Columns<ArenaFirstShopConfig>& c) { bindGoods(c)("need", &ArenaFirstShopConfig::need); }
};
struct TopArenaCommonShopConfig : ContestShopTable<TopArenaCommonShopConfig> {};
struct TopArenaFirstShopConfig : ContestShopTable<TopArenaFirstShopConfig> {  // by slot
    int need = 0;
    std::string text;  // what one reads until then
    static void bind(Columns<TopArenaFirstShopConfig>& c) {
        bindGoods(c)("need", &TopArenaFirstShopConfig::need)("text", &TopArenaFirstShopConfig::text);
    }
};
struct CompetitionShopConfig : ContestShopTable<CompetitionShopConfig> {
    int trench = 0, weight = 0;  // the slot, and how the server draws
    static void bind(Columns<CompetitionShopConfig>& c) {
        bindGoods(c)("trench", &CompetitionShopConfig::trench)("weight", &CompetitionShopConfig::weight);
    }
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
    static void bind(Columns<Row>& c) {
        c("id", &Row::id)("item_id", &Row::item_id)("item_num", &Row::item_num)("arise_weight", &Row::arise_weight);
        c("discount", &Row::discount)("price", &Row::price)("num", &Row::num)("money_id", &Row::money_id);
        c("position", &Row::position)("quality_type", &Row::quality_type)("level", &Row::level);
        c("common", &Row::common);
    }
};
struct ContributionShopConfig : FamilyShopTable<ContributionShopConfig> {};
struct CommonShopConfig : FamilyShopTable<CommonShopConfig> {};
struct LevelShopConfig : FamilyShopTable<LevelShopConfig> {};
struct MilitaryShopConfig : FamilyShopTable<MilitaryShopConfig> {};
struct FundsShopConfig : FamilyShopTable<FundsShopConfig> {};

struct LordEquipShopConfig : Table<LordEquipShopConfig> {
    int id = 0, item_id = 0, item_num = 0, cost_id = 0, cost_num = 0;
    int level = 0;  // of the lord
    static void bind(Columns<LordEquipShopConfig>& c) {
        using Row = LordEquipShopConfig;
        c("solt", &Row::id)("item_id", &Row::item_id)("item_num", &Row::item_num)("cost_id", &Row::cost_id);
        c("cost_num", &Row::cost_num)("level", &Row::level);
    }
};

// ---------------------------------------------------------------- the universal store

// Its types, each with a few goods.
struct ShopMappingConfig : Table<ShopMappingConfig> {
    int id = 0;
    std::vector<int> shop_id;  // of ItemShopConfig
    std::string title;
    static void bind(Columns<ShopMappingConfig>& c) {
        c("id", &ShopMappingConfig::id)("shop_id", &ShopMappingConfig::shop_id)("title", &ShopMappingConfig::title);
    }
};
struct ItemShopConfig : Table<ItemShopConfig> {
    int id = 0, item_id = 0, num = 0, cost_id = 0;
    int limit = 0;                     // 0: none
    std::vector<int> price, discount;  // of the first, second ... purchase; the last one of all that follow
    static void bind(Columns<ItemShopConfig>& c) {
        using Row = ItemShopConfig;
        c("id", &Row::id)("item_id", &Row::item_id)("num", &Row::num)("cost_id", &Row::cost_id);
        c("limit", &Row::limit)("price", &Row::price)("discount", &Row::discount);
    }
};
