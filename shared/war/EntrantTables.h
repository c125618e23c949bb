#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Prices, times and rewards for cheering, declarations of war and auctions in the wars. The client and the development
// server don't use them.
struct LegionEnrollConfig : Table<LegionEnrollConfig> {
    int id = 0;
    int encourage_price = 0, upper_limit = 0, answer_time = 0, refuse_shame = 0;
    int auction_price = 0, declarewar_cost = 0, start_float_time = 0, start_float_count = 0, military_exploit = 0;
    int64_t Enroll_cost = 0;
    double bonus_rate = 0;
    std::vector<double> return_rate, return_rate_range, distribution_ratio;
    FIELDS(id, encourage_price, upper_limit, answer_time, refuse_shame, Enroll_cost, auction_price, declarewar_cost,
           start_float_time, start_float_count, military_exploit, bonus_rate, return_rate, return_rate_range,
           distribution_ratio);
};

// The competition areas (赛区): groups of game servers whose players fight each other.
struct CompetitionAreaConfig : Table<CompetitionAreaConfig> {
    int id = 0;
    int serverid_min = 0, serverid_max = 0;  // inclusive
    FIELDS(id, serverid_min, serverid_max);
};

// The reward for a range of places in a ranking.
struct WarRankReward {
    int id = 0;
    std::pair<int, int> condition_list;  // the first and the last place, inclusive
    std::vector<std::pair<int, int64_t>> reward_list;

    bool isFor(int64_t place) const { return condition_list.first <= place && place <= condition_list.second; }
    FIELDS(id, condition_list, reward_list);
};

// Rewards for the teams of the emperor war.
struct LegionMapKingRuleRewardConfig : Table<LegionMapKingRuleRewardConfig>, WarRankReward {
    bool master = false;  // true: for the leader of the team; false: for the other members
    MORE_FIELDS(WarRankReward, master);
};

// Rewards for the members of a legion, by the place of the legion in the legion war.
struct LegionMapRuleRewardConfig : Table<LegionMapRuleRewardConfig>, WarRankReward {
    int personal_score = 0;  // points that a member needs to get the imperial seals (天子玺) in the list
    MORE_FIELDS(WarRankReward, personal_score);
};

// Rewards for the lords with the most points in the legion war.
struct LegionMapPersonRuleRewardConfig : Table<LegionMapPersonRuleRewardConfig>, WarRankReward {};

// Row 1 contains the reward for a player's own points. He gets it once per `personal_score` points.
struct LegionMapGuarRuleRewardConfig : Table<LegionMapGuarRuleRewardConfig> {
    int id = 0;
    int condition_list = 0;  // the player gets the reward at most this many times
    int personal_score = 0;  // points per reward
    std::vector<std::pair<int, int64_t>> reward_list;
    FIELDS(id, condition_list, personal_score, reward_list);
};
