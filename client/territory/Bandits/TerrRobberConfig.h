#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The bandits of the territory. Those of one difficulty share a name.
struct TerrRobberConfig : Table<TerrRobberConfig> {
    int id = 0;
    int hard = 1;                             // 1 to 3
    std::vector<std::pair<int, int>> reward;  // that the player is told of
    int scene = 0;                            // the stage on whose ground they are fought
    FIELDS(id, hard, reward, scene);
};

// Their chiefs, whom players fight in teams.
struct PersonalBossConfig : Table<PersonalBossConfig> {
    int id = 0;
    int difficulty = 1;
    std::string name;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, difficulty, name, reward);
};
