#pragma once

#include <string>

#include "Metadatas/Table.h"

// The tiers of the ranked match, each an office with its privileges.
struct MatchingConfig : Table<MatchingConfig> {
    int id = 0;
    std::string rank_level;  // its name
    int reset = 0;           // above 0: heroes can be reset
    static constexpr const char* kName = "MatchingConfig";
    static void bind(Columns<MatchingConfig>& c) {
        c("id", &MatchingConfig::id)("rank_level", &MatchingConfig::rank_level)("reset", &MatchingConfig::reset);
    }
};
