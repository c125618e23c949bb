#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

inline constexpr int kMaxMatchRankLv = 25;

// The tiers of the ranked match, each an office with its privileges and its pay.
struct MatchingConfig : Table<MatchingConfig> {
    int id = 0;
    std::string rank_level, character;                      // its name, and the character on its badge
    int star = 0, score = 0;                                // how many stars it has, and what earns one
    int matching_area = 0;                                  // where its lords are matched
    std::vector<std::pair<int, int>> office_box, per_diem;  // items when it is reached, and every day
    int reset = 0;                                          // above 0: heroes can be reset
    // What a match's buildings yield more: kind, attribute, share.
    std::vector<std::tuple<int, int, double>> level_power;
    // Privileges: of whom the lord plunders on the map, and what he can do there.
    double belongcity_count = 0, belongcity_coin = 0, belongcity_food = 0, belongcity_troops = 0;
    double stage_sweep_unlock = 0, supply_troops = 0, automaticbuild = 0, recruit_cd = 0, arm_unlock = 0,
           legin_unlock = 0;
    std::string comment1, comment2;  // the same for the player to read
    FIELDS(id, rank_level, character, star, score, matching_area, office_box, per_diem, reset, level_power,
           belongcity_count, belongcity_coin, belongcity_food, belongcity_troops, stage_sweep_unlock, supply_troops,
           automaticbuild, recruit_cd, arm_unlock, legin_unlock, comment1, comment2);
};
