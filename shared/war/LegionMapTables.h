#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/war/LegionMapUtil.h"

using WarRewards = std::vector<std::pair<int, int64_t>>;  // item ids and counts

// The settings of a war map, by its type and level.
struct LegionMapRoomConfig : Table<LegionMapRoomConfig> {
    static Found<LegionMapRoomConfig> of(int mapType, int mapLevel) { return find(keyOf(mapType, 1000, mapLevel)); }

    int id = 0, type = 0, map_level = 0;
    int initial_city_level = 1, city_max_level = 1;  // level of buildings
    int64_t max_coin = 0, max_food = 0, initial_coin = 0, initial_food = 0;
    // initial_arm: initial soldiers of a barracks. initial_minerals: initial ore of a player, and of each warehouse
    // that doesn't belong to a legion with players.
    int64_t initial_arm = 0, initial_minerals = 0;
    double minerals_max = 0, minerals_per_time = 1;    // ore in each small ore cave (矿洞), and ore per second
    double minerals_max1 = 0, minerals_per_time1 = 1;  // ore in each large ore cave, and ore per second
    int64_t min_fight_power = 0;  // minimum fight power of a formation that helps to upgrade a city
    // The client doesn't use this column and the following ones.
    int power_init = 0, kill_legion_jifen = 0, skill = 0;
    double damage_add = 0, damage_red = 0, anti_dodge = 0, anti_crit = 0;
    FIELDS(id, type, map_level, initial_city_level, city_max_level, max_coin, max_food, initial_coin, initial_food,
           initial_arm, initial_minerals, minerals_max, minerals_per_time, minerals_max1, minerals_per_time1,
           min_fight_power, power_init, kill_legion_jifen, skill, damage_add, damage_red, anti_dodge, anti_crit);
};

// The columns that LegionCityConfig and RescueEmperorCityConfig have in common.
struct WarCityRow {
    int id = 0;
    std::string city_name;
    LegionCityType city_type = LegionCityType::kNormal;
    LegionBuildType initial_change_tpye = LegionBuildType::kNone;
    bool if_change = false;         // players can construct a building in this city
    std::vector<int> neighborhood;  // cities that a road connects with this one

    FIELDS(named("city_id", id), city_name, city_type, initial_change_tpye, neighborhood, if_change);
};

// The cities of the legion war (ids 1 to 153). The ids from 1001 on are for a legion war with the map type kEmperorMap.
// City 1001 has the same position as city 1. The emperor war uses CityConfig instead.
struct LegionCityConfig : Table<LegionCityConfig>, WarCityRow {
    static constexpr int kEmperorCitys = 1000;
    static int placeOf(int cityId) { return cityId > kEmperorCitys ? cityId - kEmperorCitys : cityId; }

    int type = 0;                                                            // map type
    std::vector<int> interval1, interval2, interval3, interval4, interval5;  // not used by the client
    MORE_FIELDS(WarCityRow, type, interval1, interval2, interval3, interval4, interval5);
};

// The area of each city, as a list of cells. A cell has the number x * 1000 + y, where x can be negative. Its centre is
// at ((y - x) * 125, (x + y + 1) * 75) in map units, and its size is 250 x 150.
struct CityCeils {
    int id = 0;
    std::vector<int> ceilList;
    int color = 0;  // only used by the cell editor

    FIELDS(id, ceilList, color);
};
struct CeilsConfig : Table<CeilsConfig>, CityCeils {};

// A level of a building.
struct LegionChangeLevelConfig : Table<LegionChangeLevelConfig> {
    static Found<LegionChangeLevelConfig> of(LegionBuildType type, int level) {
        return find(keyOf(static_cast<int>(type), 100, level));
    }

    int id = 0;
    // picture1 is shown on the map and in lists, picture2 is large.
    std::string change_name, change_dec, picture1, picture2;
    LegionBuildType change_type = LegionBuildType::kNone;
    int change_level = 0;
    int64_t change_cost = 0, levelup_cost = 0;               // in ore; levelup_cost is 0 for buildings without upgrades
    int64_t degree_num = 0;                                  // work needed for the next level
    int64_t dismantle_cost = 0;                              // not used by the client
    std::vector<std::pair<LegionTechType, int>> technology;  // the building's technologies and their highest level
    FIELDS(id, change_name, change_dec, picture1, picture2, change_type, change_level, change_cost, levelup_cost,
           degree_num, dismantle_cost, technology);
};

// A level of a building's technology.
struct LegionTechnologyConfig : Table<LegionTechnologyConfig> {
    static Found<LegionTechnologyConfig> of(LegionBuildType building, LegionTechType technology, int level) {
        return find(keyOf(keyOf(static_cast<int>(building), 100, static_cast<int>(technology)), 100, level));
    }

    int id = 0;
    LegionBuildType change_type = LegionBuildType::kNone;
    LegionTechType technology_type = LegionTechType::kMainCity;
    int technology_level = 0;
    std::string technology_name, technology_dec, pictur;
    std::vector<std::pair<LegionTechAttrType, double>> arg;
    FIELDS(id, change_type, technology_type, technology_level, technology_name, technology_dec, pictur, arg);
};

// The ways in which a formation can help to upgrade a city.
struct LegionTechnologyBuildConfig : Table<LegionTechnologyBuildConfig> {
    int id = 0;
    int value = 0, time = 0, cost = 0;  // work, seconds, and diamonds for doubling the points
    int promote = 0;                    // not used by the client
    FIELDS(named("solt", id), value, time, cost, promote);
};

// The units of a city's garrison.
struct LegionDefenseNpcConfig : Table<LegionDefenseNpcConfig> {
    // Returns the first unit with this quality.
    static Found<LegionDefenseNpcConfig> of(const LegionMapRoomConfig& map, int quality) {
        return find(keyOf(keyOf(map.type * 100 + map.map_level, 10, quality), 10, 1));
    }

    int id = 0, type = 0, map_level = 0, quality = 1;
    int cost = 0;  // diamonds for one training step
    std::string npc_name, icon;
    int weight = 0;  // the client doesn't use this column and the next one
    double radio = 0;
    std::vector<std::pair<int, int>> hero;  // ids of HeroNpcConfig and BehaviorConfig
    FIELDS(id, type, map_level, quality, cost, npc_name, icon, weight, radio, hero);
};

// Heroes to which other tables refer, for example LegionDefenseNpcConfig::hero.
struct BehaviorConfig : Table<BehaviorConfig> {
    int id = 0, hero_id = 0, arms_id = 0, arms_pahase = 0, hero_quality = 0;
    FIELDS(id, hero_id, arms_id, arms_pahase, hero_quality);
};

// The tabs of the help (战场指南). `photo` contains the pages of a tab.
struct LegionMapGuideConfig : Table<LegionMapGuideConfig> {
    int id = 0;
    std::string name;
    std::vector<int> photo;
    FIELDS(id, name, photo);
};

// The legion strategies (军策).
struct LegionWarPlanConfig : Table<LegionWarPlanConfig> {
    int id = 0;  // LegionStrategyType; also the id of the item
    std::string name;
    int can_use_time = 0;  // in seconds since WarMap::getStartTime()
    int hold_time = 0, cd_time = 0;
    int cost = 0;                   // in silk bags (锦囊)
    int max_time = 0;               // maximum number of uses for each player
    std::vector<double> arg;        // numbers for the effect; the meaning depends on the strategy
    std::vector<int> use_power;     // posts in the legion that may use the strategy
    bool is_effect = false;         // cities show an effect while the strategy is active
    std::string getEffect() const;  // short description of what the strategy does
    FIELDS(named("item_id", id), name, can_use_time, hold_time, cd_time, cost, max_time, arg, use_power, is_effect);
};

// --- rewards and shops

// Boxes (宝匣) that appear in cities for some time. The times are in seconds since WarMap::getStartTime().
struct LegionWarBoxConfig : Table<LegionWarBoxConfig> {
    static Found<LegionWarBoxConfig> of(const LegionMapRoomConfig& map, int order) {
        return find(keyOf(map.type * 100 + map.map_level, 10, order));
    }

    int id = 0, type = 0, map_level = 0, order = 0;
    int notice_time = 0, appear_time = 0, settling_time = 0;
    std::vector<int> city_id;  // cities in which the boxes can appear
    int num = 0;
    WarRewards reward_preview, reward_item;
    FIELDS(id, type, map_level, order, notice_time, appear_time, settling_time, city_id, num, reward_preview,
           reward_item);
};

// The boxes that a player gets for points.
struct LegionWarLegionIntegralConfig : Table<LegionWarLegionIntegralConfig> {
    static Found<LegionWarLegionIntegralConfig> firstOf(const LegionMapRoomConfig& map) {
        return find(map.type * 10000 + map.map_level * 100 + 1);
    }

    int id = 0, type = 0, level = 0;
    int next_id = 0;  // 0 for the last box
    std::string title;
    int64_t need_group_integral = 0, need_prestige_integral = 0;  // points of the legion and of the player
    WarRewards reward_list;
    int silkbag_add = 0;
    FIELDS(id, type, level, next_id, title, need_group_integral, need_prestige_integral, reward_list, silkbag_add);
};

// How a lord gets points, and the maximum from each source.
struct LegionWarPrestigeIntegralConfig : Table<LegionWarPrestigeIntegralConfig> {
    static Found<LegionWarPrestigeIntegralConfig> of(const LegionMapRoomConfig& map, LegionIntegralType source) {
        return find(keyOf(map.type * 100 + map.map_level, 100, static_cast<int>(source)));
    }

    int id = 0, type = 0, map_level = 0;
    LegionIntegralType source_type{};
    int ratio = 0;  // amount that gives one point
    int64_t integral_max = 0;
    FIELDS(id, type, map_level, source_type, ratio, integral_max);
};

// The points of a legion, in addition to those of its members: at the beginning, per minute of fighting and for each
// conquered city.
struct LegionPoints {
    static constexpr int64_t kFirst = 10000, kEachMinute = 840, kForCity = 200;
};

// Rewards at the end of a war.
struct LegionWarRewardConfig : Table<LegionWarRewardConfig> {
    static constexpr int kOthers = 4;  // row for the fourth place and all places behind it
    static Found<LegionWarRewardConfig> of(const LegionMapRoomConfig& map, int ranking, int place) {
        return find(keyOf(keyOf(map.type * 100 + map.map_level, 10, ranking), 10, std::min(place, kOthers)));
    }

    int id = 0, type = 0, map_level = 0, reward_type = 0, condition_list = 0;
    WarRewards reward_list;
    FIELDS(id, type, map_level, reward_type, condition_list, reward_list);
};

// The shops that open during a war. Id: type * 1000 + level * 10 + number of the opening.
struct LegionWarShopTypeConfig : Table<LegionWarShopTypeConfig> {
    int id = 0, type = 0, map_level = 0;
    int start_time = 0, continued_time = 0;  // only used by the server
    int personal_shop_num = 0, share_shop_num = 0;
    FIELDS(id, type, map_level, start_time, continued_time, personal_shop_num, share_shop_num);
};

// Rewards for the joint purchases of a legion. Id: shop * 100 + number.
struct LegionWarShopJifenConfig : Table<LegionWarShopJifenConfig> {
    int id = 0, share_shop_num = 0, jifen = 0;
    WarRewards reward;
    FIELDS(id, share_shop_num, jifen, reward);
};

// The goods of the barracks shop (军营商店).
struct LegionWarGoods {
    int id = 0, shop_num = 0, solt = 0;
    int item_id = 0, item_num = 0, limit_time = 0;
    int cost_type = 0;
    std::vector<int> price;  // for the first, second, third purchase and so on
    int discount = 10;       // `price` in tenths of the full price; 10: no discount

    FIELDS(id, shop_num, solt, item_id, item_num, limit_time, cost_type, price, discount);
};
template <class Row>
struct LegionWarShopTable : Table<Row>, LegionWarGoods {
    static Found<Row> of(int shop, int solt) { return Row::find(keyOf(shop, 100, solt)); }
};
struct LegionWarPersonalShopConfig : LegionWarShopTable<LegionWarPersonalShopConfig> {};
struct LegionWarShareShopConfig : LegionWarShopTable<LegionWarShareShopConfig> {
    std::vector<int> buy_power;  // posts in the legion that may buy the item
    // Points for the rewards in LegionWarShopJifenConfig: for the first, second, third purchase and so on. Only used by
    // the server.
    std::vector<int> barracks_jifen;
    MORE_FIELDS(LegionWarGoods, buy_power, barracks_jifen);
};
