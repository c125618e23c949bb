#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The ladder of places in the arena. These tables are for the server alone.

// The computer's men, who hold the places from `min_num` to `max_num` that no lord has taken.
struct ArenaNPCConfig : Table<ArenaNPCConfig> {
    int id = 0;
    std::string name;
    int min_num = 0, max_num = 0;
    int icon_type = 0, level = 0, power = 0;
    std::vector<std::pair<int, int>> hero;  // rows of HeroNpcConfig and BehaviorConfig
    FIELDS(id, name, min_num, max_num, icon_type, level, power, hero);
};

// Bands of places, the best first.
struct ArenaRankingConfig : Table<ArenaRankingConfig> {
    int id = 0, top = 0, lowest = 0;
    int solt_type = 0;  // of ArenaSoltConfig
    std::vector<std::pair<int, int>> win_reward, lose_reward;
    int coefficient = 0;  // what each of its places is worth to who reaches it for the first time
    FIELDS(id, top, lowest, solt_type, win_reward, lose_reward, coefficient);
};

// How far above a lord his opponents stand, as parts of his own place: from `max_mun` to `min_mun`. 0: nobody is there.
struct ArenaSoltConfig : Table<ArenaSoltConfig> {
    int id = 0, solt_type = 0, solt = 0;
    double min_mun = 0, max_mun = 0;
    FIELDS(id, solt_type, solt, min_mun, max_mun);
};
