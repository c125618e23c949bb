#pragma once

#include "Activity/ActivityBaseModel.h"

// Rewards of queue activities, by the kind of the activity.

// For days on which the player was there.
struct TotalLoginConfig : ActivityRow, Table<TotalLoginConfig> {
    int day = 0;
    static constexpr const char* kName = "TotalLoginConfig";
    static void bind(Columns<TotalLoginConfig>& c) {
        bindCommon(c);
        c("day", &TotalLoginConfig::day);
    }
};

// For what the player recharges.
struct TotalPayConfig : ActivityRow, Table<TotalPayConfig> {
    int amount = 0;  // in yuan
    static constexpr const char* kName = "TotalPayConfig";
    static void bind(Columns<TotalPayConfig>& c) {
        bindCommon(c);
        c("Recharge_amount", &TotalPayConfig::amount);
    }
};

// For the lord's levels.
struct UplevelConfig : ActivityRow, Table<UplevelConfig> {
    int level = 0;
    static constexpr const char* kName = "UplevelConfig";
    static void bind(Columns<UplevelConfig>& c) {
        bindCommon(c);
        c("Recharge_lv", &UplevelConfig::level);
    }
};

// For how many players recharge, and how much the player himself does.
struct GroupRechargeConfig : ActivityRow, Table<GroupRechargeConfig> {
    int players = 0, amount = 0;
    static constexpr const char* kName = "GroupRechargeConfig";
    static void bind(Columns<GroupRechargeConfig>& c) {
        bindCommon(c);
        c("num", &GroupRechargeConfig::players)("Recharge_amount", &GroupRechargeConfig::amount);
    }
};

// For the highest tier of the ranked match that the player ever held.
struct AddOfficeConfig : ActivityRow, Table<AddOfficeConfig> {
    int office = 0;
    static constexpr const char* kName = "AddOfficeConfig";
    static void bind(Columns<AddOfficeConfig>& c) {
        bindCommon(c);
        c("office", &AddOfficeConfig::office);
    }
};

// For the phone card.
struct AdrewardConfig : ActivityRow, Table<AdrewardConfig> {
    static constexpr const char* kName = "AdrewardConfig";
    static void bind(Columns<AdrewardConfig>& c) { bindCommon(c); }
};

struct GrowJijinConfig : ActivityRow, Table<GrowJijinConfig> {
    int pay_num = 0, level = 0;
    static constexpr const char* kName = "GrowJijinConfig";
    static void bind(Columns<GrowJijinConfig>& c) {
        bindCommon(c);
        c("pay_num", &GrowJijinConfig::pay_num)("level", &GrowJijinConfig::level);
    }
};

// For the first who reach a level or a tier.
enum class ActivityImpactType {
    kLevel = 17,
    kRank = 18
};
struct ImpactChampionConfig : ActivityRow, Table<ImpactChampionConfig> {
    ActivityImpactType type = ActivityImpactType::kLevel;
    int num = 0;
    static constexpr const char* kName = "ImpactChampionConfig";
    static void bind(Columns<ImpactChampionConfig>& c) {
        bindCommon(c);
        c("type", &ImpactChampionConfig::type)("num", &ImpactChampionConfig::num);
    }
};

// For each day after an investment: plan 1 is bought with diamonds, plan 2 with gold.
struct InvestmentPlanConfig : ActivityRow, Table<InvestmentPlanConfig> {
    static constexpr int kCostDiamonds = 30000, kCostGold = 300000;
    int plan = 0, day = 0;
    static constexpr const char* kName = "InvestmentPlanConfig";
    static void bind(Columns<InvestmentPlanConfig>& c) {
        bindCommon(c);
        c("Investment_type", &InvestmentPlanConfig::plan)("day", &InvestmentPlanConfig::day);
    }
};

// For the ranking of the legions.
struct RewardConfig : Table<RewardConfig> {
    static constexpr int kPlaces = 1, kMembers = 2;  // for the legions at a place; for everybody in one
    int id = 0, rewardid = 0;
    std::vector<int> conditionlist;  // the place
    ItemPairs rewardlist, add_reward;
    int place() const { return conditionlist.empty() ? 0 : conditionlist.front(); }
    static constexpr const char* kName = "RewardConfig";
    static void bind(Columns<RewardConfig>& c) {
        using Row = RewardConfig;
        c("id", &Row::id)("rewardid", &Row::rewardid)("conditionlist", &Row::conditionlist);
        c("rewardlist", &Row::rewardlist)("add_reward", &Row::add_reward);
    }
};

// For each day on which a monthly card holds.
struct MonthlyCardConfig : ActivityRow, Table<MonthlyCardConfig> {
    int product = 0, price = 0, days = 0;  // of ShopConfig; in yuan
    std::string context, picture;
    static constexpr const char* kName = "MonthlyCardConfig";
    static void bind(Columns<MonthlyCardConfig>& c) {
        using Row = MonthlyCardConfig;
        c("type", &Row::id)("id", &Row::product)("price", &Row::price)("days", &Row::days);
        c("reward", &Row::reward)("desc", &Row::desc)("context", &Row::context)("type_desc", &Row::picture);
    }
};
