#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Map/LegionMapUtil.h"
#include "Metadatas/TableRows.h"

using WarRewards = std::vector<std::pair<int, int64_t>>;  // items and counts

// A map by its type and level: type * 1000 + level.
struct LegionMapRoomConfig : Table<LegionMapRoomConfig> {
    int id = 0, type = 0, map_level = 0;
    int initial_city_level = 1, city_max_level = 1;  // of buildings
    int64_t max_coin = 0, max_food = 0, initial_coin = 0, initial_food = 0;
    int64_t initial_arm = 0, initial_minerals = 0;         // of a barracks and a warehouse
    double minerals_max = 0, minerals_per_time = 1;        // of the small ore holes, in all and each second
    double minerals_max1 = 0, minerals_per_time1 = 1;      // of the others
    int64_t min_fight_power = 0;                           // of a formation that helps to raise a city
    int power_init = 0, kill_legion_jifen = 0, skill = 0;  // these and the rest are for the server alone
    double damage_add = 0, damage_red = 0, anti_dodge = 0, anti_crit = 0;
    static void bind(Columns<LegionMapRoomConfig>& c) {
        using Row = LegionMapRoomConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level);
        c("initial_city_level", &Row::initial_city_level)("city_max_level", &Row::city_max_level);
        c("max_coin", &Row::max_coin)("max_food", &Row::max_food);
        c("initial_coin", &Row::initial_coin)("initial_food", &Row::initial_food);
        c("initial_arm", &Row::initial_arm)("initial_minerals", &Row::initial_minerals);
        c("minerals_max", &Row::minerals_max)("minerals_per_time", &Row::minerals_per_time);
        c("minerals_max1", &Row::minerals_max1)("minerals_per_time1", &Row::minerals_per_time1);
        c("min_fight_power", &Row::min_fight_power)("power_init", &Row::power_init);
        c("kill_legion_jifen", &Row::kill_legion_jifen)("skill", &Row::skill)("damage_add", &Row::damage_add);
        c("damage_red", &Row::damage_red)("anti_dodge", &Row::anti_dodge)("anti_crit", &Row::anti_crit);
    }
};

// What all wars' city tables say of a city.
struct WarCityRow {
    int id = 0;
    std::string city_name;
    LegionCityType city_type = LegionCityType::kNormal;
    LegionBuildType initial_change_tpye = LegionBuildType::kNone;
    bool if_change = false;         // it can be made another building
    std::vector<int> neighborhood;  // the cities that it has roads to

    template <class Row>
    static void bindCity(Columns<Row>& c) {
        c("city_id", &WarCityRow::id)("city_name", &WarCityRow::city_name)("city_type", &WarCityRow::city_type);
        c("initial_change_tpye", &WarCityRow::initial_change_tpye)("neighborhood", &WarCityRow::neighborhood);
        c("if_change", &WarCityRow::if_change);
    }
};

// Cities 1 to 153 of the legion war, and 1001 to 1153, which stand on the same places in the emperor's.
struct LegionCityConfig : Table<LegionCityConfig>, WarCityRow {
    static constexpr int kEmperorCitys = 1000;
    static int placeOf(int cityId) { return cityId > kEmperorCitys ? cityId - kEmperorCitys : cityId; }

    int type = 0;                                                            // of the map
    std::vector<int> interval1, interval2, interval3, interval4, interval5;  // for the server alone
    static void bind(Columns<LegionCityConfig>& c) {
        using Row = LegionCityConfig;
        bindCity(c);
        c("type", &Row::type)("interval1", &Row::interval1)("interval2", &Row::interval2);
        c("interval3", &Row::interval3)("interval4", &Row::interval4)("interval5", &Row::interval5);
    }
};

// The land of each city on the minimap, as cells of 250 x 150 map units: x * 1000 + y, x may be negative. The centre of
// a cell lies at ((y - x) * 125, (x + y + 1) * 75).
struct CeilsConfig : Table<CeilsConfig> {
    int id = 0;
    std::vector<int> ceilList;
    int color = 0;  // for the cell editor alone
    static void bind(Columns<CeilsConfig>& c) {
        c("id", &CeilsConfig::id)("ceilList", &CeilsConfig::ceilList)("color", &CeilsConfig::color);
    }
};

// A level of a building: type * 100 + level.
struct LegionChangeLevelConfig : Table<LegionChangeLevelConfig> {
    int id = 0;
    std::string change_name, change_dec, picture1, picture2;  // on the map and in lists; large
    LegionBuildType change_type = LegionBuildType::kNone;
    int change_level = 0;
    int64_t change_cost = 0, levelup_cost = 0;               // in ore; levelup_cost 0: it can't be raised
    int64_t degree_num = 0;                                  // the work that the next level takes
    int64_t dismantle_cost = 0;                              // for the server alone
    std::vector<std::pair<LegionTechType, int>> technology;  // and the highest level of each
    static void bind(Columns<LegionChangeLevelConfig>& c) {
        using Row = LegionChangeLevelConfig;
        c("id", &Row::id)("change_name", &Row::change_name)("change_dec", &Row::change_dec);
        c("picture1", &Row::picture1)("picture2", &Row::picture2);
        c("change_type", &Row::change_type)("change_level", &Row::change_level);
        c("change_cost", &Row::change_cost)("levelup_cost", &Row::levelup_cost)("degree_num", &Row::degree_num);
        c("dismantle_cost", &Row::dismantle_cost)("technology", &Row::technology);
    }
};

// A level of a building's technology: building * 10000 + technology * 100 + level.
struct LegionTechnologyConfig : Table<LegionTechnologyConfig> {
    int id = 0;
    LegionBuildType change_type = LegionBuildType::kNone;
    LegionTechType technology_type = LegionTechType::kMainCity;
    int technology_level = 0;
    std::string technology_name, technology_dec, pictur;
    std::vector<std::pair<LegionTechAttrType, double>> arg;
    static void bind(Columns<LegionTechnologyConfig>& c) {
        using Row = LegionTechnologyConfig;
        c("id", &Row::id)("change_type", &Row::change_type)("technology_type", &Row::technology_type);
        c("technology_level", &Row::technology_level)("technology_name", &Row::technology_name);
        c("technology_dec", &Row::technology_dec)("pictur", &Row::pictur)("arg", &Row::arg);
    }
};

// How a formation can help to raise a city.
struct LegionTechnologyBuildConfig : Table<LegionTechnologyBuildConfig> {
    int id = 0;
    int value = 0, time = 0, cost = 0;  // work, seconds, diamonds for twice the work
    int promote = 0;                    // for the server alone
    static void bind(Columns<LegionTechnologyBuildConfig>& c) {
        using Row = LegionTechnologyBuildConfig;
        c("solt", &Row::id)("value", &Row::value)("time", &Row::time)("cost", &Row::cost)("promote", &Row::promote);
    }
};

// The units of a city's garrison, by their quality.
struct LegionDefenseNpcConfig : Table<LegionDefenseNpcConfig> {
    int id = 0, type = 0, map_level = 0, quality = 1;
    int cost = 0;  // diamonds for one step of training
    std::string npc_name, icon;
    int weight = 0;  // these are for the server alone
    double radio = 0;
    std::vector<std::pair<int, int>> hero;  // rows of HeroNpcConfig and BehaviorConfig
    static void bind(Columns<LegionDefenseNpcConfig>& c) {
        using Row = LegionDefenseNpcConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level)("quality", &Row::quality);
        c("cost", &Row::cost)("npc_name", &Row::npc_name)("icon", &Row::icon)("weight", &Row::weight);
        c("radio", &Row::radio)("hero", &Row::hero);
    }
};

// The heroes who lead garrisons. For the server alone.
struct BehaviorConfig : Table<BehaviorConfig> {
    int id = 0, hero_id = 0, arms_id = 0, arms_pahase = 0, hero_quality = 0;
    static void bind(Columns<BehaviorConfig>& c) {
        using Row = BehaviorConfig;
        c("id", &Row::id)("hero_id", &Row::hero_id)("arms_id", &Row::arms_id)("arms_pahase", &Row::arms_pahase);
        c("hero_quality", &Row::hero_quality);
    }
};

// The help, a row for each of its tabs.
struct LegionMapGuideConfig : Table<LegionMapGuideConfig> {
    int id = 0;
    std::string name;
    std::vector<int> photo;
    static void bind(Columns<LegionMapGuideConfig>& c) {
        c("id", &LegionMapGuideConfig::id)("name", &LegionMapGuideConfig::name)("photo", &LegionMapGuideConfig::photo);
    }
};

struct LegionWarPlanConfig : Table<LegionWarPlanConfig> {
    int id = 0;  // its LegionStrategyType, and its item
    std::string name;
    int can_use_time = 0;  // seconds after the war's start
    int hold_time = 0, cd_time = 0;
    int cost = 0;                // in silk bags
    int max_time = 0;            // uses; 0: without a limit that is shown
    std::vector<double> arg;     // what it does
    std::vector<int> use_power;  // the posts of a legion that may use it
    bool is_effect = false;      // cities show it
    static void bind(Columns<LegionWarPlanConfig>& c) {
        using Row = LegionWarPlanConfig;
        c("item_id", &Row::id)("name", &Row::name)("can_use_time", &Row::can_use_time)("hold_time", &Row::hold_time);
        c("cd_time", &Row::cd_time)("cost", &Row::cost)("max_time", &Row::max_time)("arg", &Row::arg);
        c("use_power", &Row::use_power)("is_effect", &Row::is_effect);
    }
};

// --- rewards and shops

// Boxes that stand on three cities for a while: type * 1000 + level * 10 + order. Times are seconds after the start.
struct LegionWarBoxConfig : Table<LegionWarBoxConfig> {
    int id = 0, type = 0, map_level = 0, order = 0;
    int notice_time = 0, appear_time = 0, settling_time = 0;
    std::vector<int> city_id;  // where they may stand
    int num = 0;
    WarRewards reward_preview, reward_item;
    static void bind(Columns<LegionWarBoxConfig>& c) {
        using Row = LegionWarBoxConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level)("order", &Row::order);
        c("notice_time", &Row::notice_time)("appear_time", &Row::appear_time)("settling_time", &Row::settling_time);
        c("city_id", &Row::city_id)("num", &Row::num);
        c("reward_preview", &Row::reward_preview)("reward_item", &Row::reward_item);
    }
};

// The player's boxes for points: (type * 100 + level) * 100 + stage.
struct LegionWarLegionIntegralConfig : Table<LegionWarLegionIntegralConfig> {
    int id = 0, type = 0, level = 0;
    int next_id = 0;  // 0 after the last one
    std::string title;
    int64_t need_group_integral = 0, need_prestige_integral = 0;  // points of the legion and of the player
    WarRewards reward_list;
    int silkbag_add = 0;
    static void bind(Columns<LegionWarLegionIntegralConfig>& c) {
        using Row = LegionWarLegionIntegralConfig;
        c("id", &Row::id)("type", &Row::type)("level", &Row::level)("next_id", &Row::next_id)("title", &Row::title);
        c("need_group_integral", &Row::need_group_integral)("need_prestige_integral", &Row::need_prestige_integral);
        c("reward_list", &Row::reward_list)("silkbag_add", &Row::silkbag_add);
    }
};

// The most points that each source gives: type * 10000 + level * 100 + source.
struct LegionWarPrestigeIntegralConfig : Table<LegionWarPrestigeIntegralConfig> {
    int id = 0, type = 0, map_level = 0;
    LegionIntegralType source_type{};
    int ratio = 0;  // for the server alone
    int64_t integral_max = 0;
    static void bind(Columns<LegionWarPrestigeIntegralConfig>& c) {
        using Row = LegionWarPrestigeIntegralConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level)("source_type", &Row::source_type);
        c("ratio", &Row::ratio)("integral_max", &Row::integral_max);
    }
};

// What the end of a war gives: type * 10000 + level * 100 + ranking * 10 + place, 4 for all places after the third.
struct LegionWarRewardConfig : Table<LegionWarRewardConfig> {
    int id = 0, type = 0, map_level = 0, reward_type = 0, condition_list = 0;
    WarRewards reward_list;
    static void bind(Columns<LegionWarRewardConfig>& c) {
        using Row = LegionWarRewardConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level)("reward_type", &Row::reward_type);
        c("condition_list", &Row::condition_list)("reward_list", &Row::reward_list);
    }
};

// The openings of the barracks shop: type * 1000 + level * 10 + opening.
struct LegionWarShopTypeConfig : Table<LegionWarShopTypeConfig> {
    int id = 0, type = 0, map_level = 0;
    int start_time = 0, continued_time = 0;  // for the server alone
    int personal_shop_num = 0, share_shop_num = 0;
    static void bind(Columns<LegionWarShopTypeConfig>& c) {
        using Row = LegionWarShopTypeConfig;
        c("id", &Row::id)("type", &Row::type)("map_level", &Row::map_level)("start_time", &Row::start_time);
        c("continued_time", &Row::continued_time)("personal_shop_num", &Row::personal_shop_num);
        c("share_shop_num", &Row::share_shop_num);
    }
};

// Rewards for what a legion buys together: shop * 100 + number.
struct LegionWarShopJifenConfig : Table<LegionWarShopJifenConfig> {
    int id = 0, share_shop_num = 0, jifen = 0;
    WarRewards reward;
    static void bind(Columns<LegionWarShopJifenConfig>& c) {
        using Row = LegionWarShopJifenConfig;
        c("id", &Row::id)("share_shop_num", &Row::share_shop_num)("jifen", &Row::jifen)("reward", &Row::reward);
    }
};

// The goods of the barracks shop: shop * 100 + slot.
struct LegionWarGoods {
    int id = 0, shop_num = 0, solt = 0;
    int item_id = 0, item_num = 0, limit_time = 0;
    int cost_type = 0;
    std::vector<int> price;  // of each purchase in turn
    int discount = 10;       // in tenths

    template <class Row>
    static void bindGoods(Columns<Row>& c) {
        using Goods = LegionWarGoods;
        c("id", &Goods::id)("shop_num", &Goods::shop_num)("solt", &Goods::solt)("item_id", &Goods::item_id);
        c("item_num", &Goods::item_num)("limit_time", &Goods::limit_time)("cost_type", &Goods::cost_type);
        c("price", &Goods::price)("discount", &Goods::discount);
    }
};
struct LegionWarPersonalShopConfig : Table<LegionWarPersonalShopConfig>, LegionWarGoods {
    static void bind(Columns<LegionWarPersonalShopConfig>& c) { bindGoods(c); }
};
struct LegionWarShareShopConfig : Table<LegionWarShareShopConfig>, LegionWarGoods {
    std::vector<int> buy_power;       // the posts of a legion that may buy it
    std::vector<int> barracks_jifen;  // the legion's points for each purchase in turn; for the server alone
    static void bind(Columns<LegionWarShareShopConfig>& c) {
        bindGoods(c);
        c("buy_power", &LegionWarShareShopConfig::buy_power)("barracks_jifen",
                                                             &LegionWarShareShopConfig::barracks_jifen);
    }
};
