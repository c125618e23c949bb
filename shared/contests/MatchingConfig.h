#pragma once

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

inline constexpr int kMaxMatchRankLv = 25;

// The tiers of the match, called offices (官职), with their privileges and rewards.
struct MatchingConfig : Table<MatchingConfig> {
    int id = 0;
    std::string rank_level, character;                      // name of the tier, and the character on its badge
    int star = 0, score = 0;                                // stars that lead to the next tier; score for one star
    int matching_area = 0;                                  // id of the area in MatchingAreaConfig
    std::vector<std::pair<int, int>> office_box, per_diem;  // rewards for reaching the tier; daily salary
    int reset = 0;                                          // above 0: the player can reset heroes
    // Additional income of buildings in the match: kind of building, attribute, share (0.02 is 2 %).
    std::vector<std::tuple<int, int, double>> level_power;
    // Privileges. Whoever conquers a lord's main city also gets up to `belongcity_count` of his other cities.
    // belongcity_coin and belongcity_food are factors for the captured coins and food. With `automaticbuild` above 0,
    // buildings can be upgraded automatically. No code reads the other privileges.
    double belongcity_count = 0, belongcity_coin = 0, belongcity_food = 0, belongcity_troops = 0;
    double stage_sweep_unlock = 0, supply_troops = 0, automaticbuild = 0, recruit_cd = 0, arm_unlock = 0,
           legin_unlock = 0;
    std::string comment1, comment2;  // the privileges as texts for the player
    FIELDS(id, rank_level, character, star, score, matching_area, office_box, per_diem, reset, level_power,
           belongcity_count, belongcity_coin, belongcity_food, belongcity_troops, stage_sweep_unlock, supply_troops,
           automaticbuild, recruit_cd, arm_unlock, legin_unlock, comment1, comment2);
};
