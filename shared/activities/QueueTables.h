#pragma once

#include "shared/activities/ActivityRow.h"

// Tables of rewards for queue activities, see ActivityBase.h.

// The login rewards (七日累登).
struct TotalLoginConfig : ActivityRow, Table<TotalLoginConfig> {
    int day = 0;
    MORE_FIELDS(ActivityRow, day);
};

// Rewards for the recharged amount (累计充值, 每日好礼, 跨区累充).
struct TotalPayConfig : ActivityRow, Table<TotalPayConfig> {
    int amount = 0;  // in yuan
    MORE_FIELDS(ActivityRow, named("Recharge_amount", amount));
};

// Rewards for the lord's level (冲级有礼).
struct UplevelConfig : ActivityRow, Table<UplevelConfig> {
    int level = 0;
    MORE_FIELDS(ActivityRow, named("Recharge_lv", level));
};

// Rewards for the number of lords on the server who recharge on a day (团购有礼). `amount` is what the player himself
// must recharge on that day, in yuan.
struct GroupRechargeConfig : ActivityRow, Table<GroupRechargeConfig> {
    int players = 0, amount = 0;
    MORE_FIELDS(ActivityRow, named("num", players), named("Recharge_amount", amount));
};

// Rewards for the highest match tier that the lord has ever reached (加官进爵).
struct AddOfficeConfig : ActivityRow, Table<AddOfficeConfig> {
    int office = 0;
    MORE_FIELDS(ActivityRow, office);
};

// Rewards for online time (在线礼包 and 赠将).
struct OnlineTimeConfig : ActivityRow, Table<OnlineTimeConfig> {
    int online_time = 0;  // in seconds
    MORE_FIELDS(ActivityRow, online_time);
};

// Exchanges of collected items for heroes (铜雀台).
struct ExchangeHeroExchangeConfig : ActivityExchangeRow, Table<ExchangeHeroExchangeConfig> {};

// The gift for players who have visited the phone card shop (电话卡).
struct AdrewardConfig : ActivityRow, Table<AdrewardConfig> {};

// The goal of a race: a level of the lord (冲级争先) or a match tier (争霸争先).
enum class ActivityImpactType {
    kLevel = 17,
    kRank = 18
};
// Rewards for the first lords who reach the goal of a race.
struct ImpactChampionConfig : ActivityRow, Table<ImpactChampionConfig> {
    ActivityImpactType type = ActivityImpactType::kLevel;
    int num = 0;
    MORE_FIELDS(ActivityRow, type, num);
};

// Rewards for each of the seven days of an investment (投资计划). Plan 1 costs money, and its main reward is diamonds.
// Plan 2 costs gold coins, and its main reward is gold coins.
struct InvestmentPlanConfig : ActivityRow, Table<InvestmentPlanConfig> {
    static constexpr int kCostGold = 300000;
    static constexpr int kProduct = 81;  // row of ShopConfig that starts plan 1
    int plan = 0, day = 0;
    MORE_FIELDS(ActivityRow, named("Investment_type", plan), day);
};

// Rewards for the ranking of the legions (军团有礼), and the weekly rewards for the grade of a legion (军团等级).
struct RewardConfig : Table<RewardConfig> {
    // Values of rewardid for the ranking. Members get the reward for their legion's place (kPlaces), and one that is
    // the same for all places (kMembers).
    static constexpr int kPlaces = 1, kMembers = 2;
    int id = 0, rewardid = 0;
    std::vector<int> conditionlist;  // for kPlaces: the place; 4: fourth or later
    ItemPairs rewardlist, add_reward;
    int place() const { return conditionlist.empty() ? 0 : conditionlist.front(); }
    FIELDS(id, rewardid, conditionlist, rewardlist, add_reward);
};

// The monthly cards (会员卡), with the reward of each day.
struct MonthlyCardConfig : ActivityRow, Table<MonthlyCardConfig> {
    int product = 0, price = 0, days = 0;  // product: id in ShopConfig; price in yuan
    std::string context, picture;
    FIELDS(named("type", id), named("id", product), price, days, reward, desc, context, named("type_desc", picture));
};
