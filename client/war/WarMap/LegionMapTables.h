#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "WarMap/LegionMapUtil.h"

using WarRewards = std::vector<std::pair<int, int64_t>>;  // items and counts

// A map by its type and level.
struct LegionMapRoomConfig : Table<LegionMapRoomConfig> {
    static const LegionMapRoomConfig* of(int mapType, int mapLevel) { return find(keyOf(mapType, 1000, mapLevel)); }

    int id = 0, type = 0, map_level = 0;
    int initial_city_level = 1, city_max_level = 1;  // of buildings
    int64_t max_coin = 0, max_food = 0, initial_coin = 0, initial_food = 0;
    int64_t initial_arm = 0, initial_minerals = 0;         // of a barracks and a warehouse
    double minerals_max = 0, minerals_per_time = 1;        // of the small ore holes, in all and each second
    double minerals_max1 = 0, minerals_per_time1 = 1;      // of the others
    int64_t min_fight_power = 0;                           // of a formation that helps to raise a city
    int power_init = 0, kill_legion_jifen = 0, skill = 0;  // these and the rest are for the server alone
    double damage_add = 0, damage_red = 0, anti_dodge = 0, anti_crit = 0;
    FIELDS(id, type, map_level, initial_city_level, city_max_level, max_coin, max_food, initial_coin, initial_food,
           initial_arm, initial_minerals, minerals_max, minerals_per_time, minerals_max1, minerals_per_time1,
           min_fight_power, power_init, kill_legion_jifen, skill, damage_add, damage_red, anti_dodge, anti_crit);
};

// What all wars' city tables say of a city.
struct WarCityRow {
    int id = 0;
    std::string city_name;
    LegionCityType city_type = LegionCityType::kNormal;
    LegionBuildType initial_change_tpye = LegionBuildType::kNone;
    bool if_change = false;         // it can be made another building
    std::vector<int> neighborhood;  // the cities that it has roads to

    FIELDS(named("city_id", id), city_name, city_type, initial_change_tpye, neighborhood, if_change);
};

// Cities 1 to 153 of the legion war, and 1001 to 1153, which stand on the same places in the emperor's.
struct LegionCityConfig : Table<LegionCityConfig>, WarCityRow {
    static constexpr int kEmperorCitys = 1000;
    static int placeOf(int cityId) { return cityId > kEmperorCitys ? cityId - kEmperorCitys : cityId; }

    int type = 0;                                                            // of the map
    std::vector<int> interval1, interval2, interval3, interval4, interval5;  // for the server alone
    MORE_FIELDS(WarCityRow, type, interval1, interval2, interval3, interval4, interval5);
};

// The land of each city on the minimap, as cells of 250 x 150 map units: x * 1000 + y, x may be negative. The centre of
// a cell lies at ((y - x) * 125, (x + y + 1) * 75).
struct CityCeils {
    int id = 0;
    std::vector<int> ceilList;
    int color = 0;  // for the cell editor alone

    FIELDS(id, ceilList, color);
};
struct CeilsConfig : Table<CeilsConfig>, CityCeils {};

// A level of a building.
struct LegionChangeLevelConfig : Table<LegionChangeLevelConfig> {
    static const LegionChangeLevelConfig* of(LegionBuildType type, int level) {
        return find(keyOf(static_cast<int>(type), 100, level));
    }

    int id = 0;
    std::string change_name, change_dec, picture1, picture2;  // on the map and in lists; large
    LegionBuildType change_type = LegionBuildType::kNone;
    int change_level = 0;
    int64_t change_cost = 0, levelup_cost = 0;               // in ore; levelup_cost 0: it can't be raised
    int64_t degree_num = 0;                                  // the work that the next level takes
    int64_t dismantle_cost = 0;                              // for the server alone
    std::vector<std::pair<LegionTechType, int>> technology;  // and the highest level of each
    FIELDS(id, change_name, change_dec, picture1, picture2, change_type, change_level, change_cost, levelup_cost,
           degree_num, dismantle_cost, technology);
};

// A level of a building's technology.
struct LegionTechnologyConfig : Table<LegionTechnologyConfig> {
    static const LegionTechnologyConfig* of(LegionBuildType building, LegionTechType technology, int level) {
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

// How a formation can help to raise a city.
struct LegionTechnologyBuildConfig : Table<LegionTechnologyBuildConfig> {
    int id = 0;
    int value = 0, time = 0, cost = 0;  // work, seconds, diamonds for twice the work
    int promote = 0;                    // for the server alone
    FIELDS(named("solt", id), value, time, cost, promote);
};

// The units of a city's garrison, by their quality.
struct LegionDefenseNpcConfig : Table<LegionDefenseNpcConfig> {
    // The first unit of a quality.
    static const LegionDefenseNpcConfig* of(const LegionMapRoomConfig& map, int quality) {
        return find(keyOf(keyOf(map.type * 100 + map.map_level, 10, quality), 10, 1));
    }

    int id = 0, type = 0, map_level = 0, quality = 1;
    int cost = 0;  // diamonds for one step of training
    std::string npc_name, icon;
    int weight = 0;  // these are for the server alone
    double radio = 0;
    std::vector<std::pair<int, int>> hero;  // rows of HeroNpcConfig and BehaviorConfig
    FIELDS(id, type, map_level, quality, cost, npc_name, icon, weight, radio, hero);
};

// The heroes who lead garrisons. For the server alone.
struct BehaviorConfig : Table<BehaviorConfig> {
    int id = 0, hero_id = 0, arms_id = 0, arms_pahase = 0, hero_quality = 0;
    FIELDS(id, hero_id, arms_id, arms_pahase, hero_quality);
};

// The help, a row for each of its tabs.
struct LegionMapGuideConfig : Table<LegionMapGuideConfig> {
    int id = 0;
    std::string name;
    std::vector<int> photo;
    FIELDS(id, name, photo);
};

struct LegionWarPlanConfig : Table<LegionWarPlanConfig> {
    int id = 0;  // its LegionStrategyType, and its item
    std::string name;
    int can_use_time = 0;  // seconds after the war's start
    int hold_time = 0, cd_time = 0;
    int cost = 0;                   // in silk bags
    int max_time = 0;               // uses; 0: without a limit that is shown
    std::vector<double> arg;        // what it does
    std::vector<int> use_power;     // the posts of a legion that may use it
    bool is_effect = false;         // cities show it
    std::string getEffect() const;  // in words
    FIELDS(named("item_id", id), name, can_use_time, hold_time, cd_time, cost, max_time, arg, use_power, is_effect);
};

// --- rewards and shops

// Boxes that stand on three cities for a while. Times are seconds after the start.
struct LegionWarBoxConfig : Table<LegionWarBoxConfig> {
    static const LegionWarBoxConfig* of(const LegionMapRoomConfig& map, int order) {
        return find(keyOf(map.type * 100 + map.map_level, 10, order));
    }

    int id = 0, type = 0, map_level = 0, order = 0;
    int notice_time = 0, appear_time = 0, settling_time = 0;
    std::vector<int> city_id;  // where they may stand
    int num = 0;
    WarRewards reward_preview, reward_item;
    FIELDS(id, type, map_level, order, notice_time, appear_time, settling_time, city_id, num, reward_preview,
           reward_item);
};

// The player's boxes for points.
struct LegionWarLegionIntegralConfig : Table<LegionWarLegionIntegralConfig> {
    static const LegionWarLegionIntegralConfig* firstOf(const LegionMapRoomConfig& map) {
        return find(map.type * 10000 + map.map_level * 100 + 1);
    }

    int id = 0, type = 0, level = 0;
    int next_id = 0;  // 0 after the last one
    std::string title;
    int64_t need_group_integral = 0, need_prestige_integral = 0;  // points of the legion and of the player
    WarRewards reward_list;
    int silkbag_add = 0;
    FIELDS(id, type, level, next_id, title, need_group_integral, need_prestige_integral, reward_list, silkbag_add);
};

// The most points that each source gives.
struct LegionWarPrestigeIntegralConfig : Table<LegionWarPrestigeIntegralConfig> {
    static const LegionWarPrestigeIntegralConfig* of(const LegionMapRoomConfig& map, LegionIntegralType source) {
        return find(keyOf(map.type * 100 + map.map_level, 100, static_cast<int>(source)));
    }

    int id = 0, type = 0, map_level = 0;
    LegionIntegralType source_type{};
    int ratio = 0;  // so much of it brings a point
    int64_t integral_max = 0;
    FIELDS(id, type, map_level, source_type, ratio, integral_max);
};

// What a legion has beside the points of its members.
struct LegionPoints {
    static constexpr int64_t kFirst = 10000, kEachMinute = 840, kForCity = 200;
};

// What the end of a war gives.
struct LegionWarRewardConfig : Table<LegionWarRewardConfig> {
    static constexpr int kOthers = 4;  // the place of all who come after the third
    static const LegionWarRewardConfig* of(const LegionMapRoomConfig& map, int ranking, int place) {
        return find(keyOf(keyOf(map.type * 100 + map.map_level, 10, ranking), 10, std::min(place, kOthers)));
    }

    int id = 0, type = 0, map_level = 0, reward_type = 0, condition_list = 0;
    WarRewards reward_list;
    FIELDS(id, type, map_level, reward_type, condition_list, reward_list);
};

// The openings of the barracks shop: type * 1000 + level * 10 + opening.
struct LegionWarShopTypeConfig : Table<LegionWarShopTypeConfig> {
    int id = 0, type = 0, map_level = 0;
    int start_time = 0, continued_time = 0;  // for the server alone
    int personal_shop_num = 0, share_shop_num = 0;
    FIELDS(id, type, map_level, start_time, continued_time, personal_shop_num, share_shop_num);
};

// Rewards for what a legion buys together: shop * 100 + number.
struct LegionWarShopJifenConfig : Table<LegionWarShopJifenConfig> {
    int id = 0, share_shop_num = 0, jifen = 0;
    WarRewards reward;
    FIELDS(id, share_shop_num, jifen, reward);
};

// The goods of the barracks shop.
struct LegionWarGoods {
    int id = 0, shop_num = 0, solt = 0;
    int item_id = 0, item_num = 0, limit_time = 0;
    int cost_type = 0;
    std::vector<int> price;  // of each purchase in turn
    int discount = 10;       // in tenths

    FIELDS(id, shop_num, solt, item_id, item_num, limit_time, cost_type, price, discount);
};
template <class Row>
struct LegionWarShopTable : Table<Row>, LegionWarGoods {
    static const Row* of(int shop, int solt) { return Row::find(keyOf(shop, 100, solt)); }
};
struct LegionWarPersonalShopConfig : LegionWarShopTable<LegionWarPersonalShopConfig> {};
struct LegionWarShareShopConfig : LegionWarShopTable<LegionWarShareShopConfig> {
    std::vector<int> buy_power;       // the posts of a legion that may buy it
    std::vector<int> barracks_jifen;  // the legion's points for each purchase in turn; for the server alone
    MORE_FIELDS(LegionWarGoods, buy_power, barracks_jifen);
};
