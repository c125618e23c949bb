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
    static void bind(Columns<LegionEnrollConfig>& c) {
        using Row = LegionEnrollConfig;
        c("id", &Row::id)("encourage_price", &Row::encourage_price)("upper_limit", &Row::upper_limit);
        c("answer_time", &Row::answer_time)("refuse_shame", &Row::refuse_shame)("Enroll_cost", &Row::Enroll_cost);
        c("auction_price", &Row::auction_price)("declarewar_cost", &Row::declarewar_cost);
        c("start_float_time", &Row::start_float_time)("start_float_count", &Row::start_float_count);
        c("military_exploit", &Row::military_exploit)("bonus_rate", &Row::bonus_rate);
        c("return_rate", &Row::return_rate)("return_rate_range", &Row::return_rate_range);
        c("distribution_ratio", &Row::distribution_ratio);
    }
};

// The game servers that fight each other.
struct CompetitionAreaConfig : Table<CompetitionAreaConfig> {
    int id = 0;
    int serverid_min = 0, serverid_max = 0;  // both belong to it
    static void bind(Columns<CompetitionAreaConfig>& c) {
        using Row = CompetitionAreaConfig;
        c("id", &Row::id)("serverid_min", &Row::serverid_min)("serverid_max", &Row::serverid_max);
    }
};

// What places in a war's ranking pay.
struct WarRankReward {
    int id = 0;                          // also their order
    std::pair<int, int> condition_list;  // the first and the last place
    std::vector<std::pair<int, int64_t>> reward_list;

    template <class Row>
    static void bindReward(Columns<Row>& c) {
        c("id", &WarRankReward::id)("condition_list", &WarRankReward::condition_list);
        c("reward_list", &WarRankReward::reward_list);
    }
};

// For the teams of the emperor war.
struct LegionMapKingRuleRewardConfig : Table<LegionMapKingRuleRewardConfig>, WarRankReward {
    bool master = false;  // for the leader, else for the others
    static void bind(Columns<LegionMapKingRuleRewardConfig>& c) {
        bindReward(c);
        c("master", &LegionMapKingRuleRewardConfig::master);
    }
};

// For the legions of the legion war.
struct LegionMapRuleRewardConfig : Table<LegionMapRuleRewardConfig>, WarRankReward {
    int personal_score = 0;  // that a member needs
    static void bind(Columns<LegionMapRuleRewardConfig>& c) {
        bindReward(c);
        c("personal_score", &LegionMapRuleRewardConfig::personal_score);
    }
};

// For its players.
struct LegionMapPersonRuleRewardConfig : Table<LegionMapPersonRuleRewardConfig>, WarRankReward {
    static void bind(Columns<LegionMapPersonRuleRewardConfig>& c) { bindReward(c); }
};

// Its row 1: what each so many points of a player's own pay.
struct LegionMapGuarRuleRewardConfig : Table<LegionMapGuarRuleRewardConfig> {
    int id = 0;
    int condition_list = 0;  // the most shares
    int personal_score = 0;  // for one share
    std::vector<std::pair<int, int64_t>> reward_list;
    static void bind(Columns<LegionMapGuarRuleRewardConfig>& c) {
        using Row = LegionMapGuarRuleRewardConfig;
        c("id", &Row::id)("condition_list", &Row::condition_list)("personal_score", &Row::personal_score);
        c("reward_list", &Row::reward_list);
    }
};
