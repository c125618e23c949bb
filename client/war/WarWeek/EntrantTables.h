#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// What the wars cost and pay, for the server's cheers and declarations of war.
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

// The game servers that fight each other.
struct CompetitionAreaConfig : Table<CompetitionAreaConfig> {
    int id = 0;
    int serverid_min = 0, serverid_max = 0;  // both belong to it
    FIELDS(id, serverid_min, serverid_max);
};

// What places in a war's ranking pay.
struct WarRankReward {
    int id = 0;                          // also their order
    std::pair<int, int> condition_list;  // the first and the last place
    std::vector<std::pair<int, int64_t>> reward_list;

    bool isFor(int64_t place) const { return condition_list.first <= place && place <= condition_list.second; }
    FIELDS(id, condition_list, reward_list);
};

// For the teams of the emperor war.
struct LegionMapKingRuleRewardConfig : Table<LegionMapKingRuleRewardConfig>, WarRankReward {
    bool master = false;  // for the leader, else for the others
    MORE_FIELDS(WarRankReward, master);
};

// For the legions of the legion war.
struct LegionMapRuleRewardConfig : Table<LegionMapRuleRewardConfig>, WarRankReward {
    int personal_score = 0;  // that a member needs
    MORE_FIELDS(WarRankReward, personal_score);
};

// For its players.
struct LegionMapPersonRuleRewardConfig : Table<LegionMapPersonRuleRewardConfig>, WarRankReward {};

// Its row 1: what each so many points of a player's own pay.
struct LegionMapGuarRuleRewardConfig : Table<LegionMapGuarRuleRewardConfig> {
    int id = 0;
    int condition_list = 0;  // the most shares
    int personal_score = 0;  // for one share
    std::vector<std::pair<int, int64_t>> reward_list;
    FIELDS(id, condition_list, personal_score, reward_list);
};
