#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The bandits (贼寇) of the territory. The name of a group depends only on its difficulty.
struct TerrRobberConfig : Table<TerrRobberConfig> {
    int id = 0;
    int hard = 1;                             // difficulty, 1 to 3
    std::vector<std::pair<int, int>> reward;  // the reward for a victory
    int scene = 0;                            // the stage whose background the fight uses
    FIELDS(id, hard, reward, scene);
};

// The bandit chiefs. A player can fight a chief alone or together with others.
struct PersonalBossConfig : Table<PersonalBossConfig> {
    int id = 0;
    int difficulty = 1;
    std::string name;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, difficulty, name, reward);
};
