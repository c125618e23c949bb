#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

inline constexpr int kMaxMatchRankLv = 25;

// The tiers of the ranked match, each an office with its privileges and its pay.
struct MatchingConfig : Table<MatchingConfig> {
    int id = 0;
    std::string rank_level;                                 // its name
    int star = 0, score = 0;                                // how many stars it has, and what earns one
    int init_mmr = 0, matching_area = 0;                    // where its lords are matched
    std::vector<std::pair<int, int>> office_box, per_diem;  // items when it is reached, and every day
    int reset = 0;                                          // above 0: heroes can be reset
    std::string comment1, comment2;                         // its privileges
    static constexpr const char* kName = "MatchingConfig";
    static void bind(Columns<MatchingConfig>& c) {
        c("id", &MatchingConfig::id)("rank_level", &MatchingConfig::rank_level)("reset", &MatchingConfig::reset);
        c("star", &MatchingConfig::star)("score", &MatchingConfig::score)("init_mmr", &MatchingConfig::init_mmr);
        c("matching_area", &MatchingConfig::matching_area)("office_box", &MatchingConfig::office_box);
        c("per_diem", &MatchingConfig::per_diem)("comment1", &MatchingConfig::comment1);
        c("comment2", &MatchingConfig::comment2);
    }
};
