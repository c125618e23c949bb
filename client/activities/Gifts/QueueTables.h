#pragma once

#include "Activity/ActivityRows.h"

// Rewards of queue activities, by the kind of the activity.

// For days on which the player was there.
struct TotalLoginConfig : ActivityRow, Table<TotalLoginConfig> {
    int day = 0;
    MORE_FIELDS(ActivityRow, day);
};

// For what the player recharges.
struct TotalPayConfig : ActivityRow, Table<TotalPayConfig> {
    int amount = 0;  // in yuan
    MORE_FIELDS(ActivityRow, named("Recharge_amount", amount));
};

// For the lord's levels.
struct UplevelConfig : ActivityRow, Table<UplevelConfig> {
    int level = 0;
    MORE_FIELDS(ActivityRow, named("Recharge_lv", level));
};

// For how many players recharge, and how much the player himself does.
struct GroupRechargeConfig : ActivityRow, Table<GroupRechargeConfig> {
    int players = 0, amount = 0;
    MORE_FIELDS(ActivityRow, named("num", players), named("Recharge_amount", amount));
};

// For the highest tier of the ranked match that the player ever held.
struct AddOfficeConfig : ActivityRow, Table<AddOfficeConfig> {
    int office = 0;
    MORE_FIELDS(ActivityRow, office);
};

// For the time that the player is there.
struct OnlineTimeConfig : ActivityRow, Table<OnlineTimeConfig> {
    int online_time = 0;  // in seconds
    MORE_FIELDS(ActivityRow, online_time);
};

// Heroes for what was collected.
struct ExchangeHeroExchangeConfig : ActivityExchangeRow, Table<ExchangeHeroExchangeConfig> {};

// For the phone card.
struct AdrewardConfig : ActivityRow, Table<AdrewardConfig> {};

// For the first who reach a level or a tier.
enum class ActivityImpactType {
    kLevel = 17,
    kRank = 18
};
struct ImpactChampionConfig : ActivityRow, Table<ImpactChampionConfig> {
    ActivityImpactType type = ActivityImpactType::kLevel;
    int num = 0;
    MORE_FIELDS(ActivityRow, type, num);
};

// For each day after an investment: plan 1 is bought with money and pays diamonds, plan 2 takes and pays gold.
struct InvestmentPlanConfig : ActivityRow, Table<InvestmentPlanConfig> {
    static constexpr int kCostGold = 300000;
    static constexpr int kProduct = 81;  // that begins plan 1
    int plan = 0, day = 0;
    MORE_FIELDS(ActivityRow, named("Investment_type", plan), day);
};

// For the ranking of the legions.
struct RewardConfig : Table<RewardConfig> {
    static constexpr int kPlaces = 1, kMembers = 2;  // for the legions at a place; for everybody in one
    int id = 0, rewardid = 0;
    std::vector<int> conditionlist;  // the place
    ItemPairs rewardlist, add_reward;
    int place() const { return conditionlist.empty() ? 0 : conditionlist.front(); }
    FIELDS(id, rewardid, conditionlist, rewardlist, add_reward);
};

// For each day on which a monthly card holds.
struct MonthlyCardConfig : ActivityRow, Table<MonthlyCardConfig> {
    int product = 0, price = 0, days = 0;  // of ShopConfig; in yuan
    std::string context, picture;
    FIELDS(named("type", id), named("id", product), price, days, reward, desc, context, named("type_desc", picture));
};
