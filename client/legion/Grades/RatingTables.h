#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Missions/MissionTypes.h"
#include "Util/Text.h"
#include "WarMap/GameMap.h"

// The grades of a legion, by its prestige of the season.
struct LegionRankScoreConfig : Table<LegionRankScoreConfig> {
    int id = 0;  // from 1 without gaps
    std::string name;
    int min = 0, max = 0;                     // prestige
    std::vector<std::pair<int, int>> reward;  // of the season; most grades have none
    std::vector<std::pair<int, int>> impact;  // how many may hold a military rank; one that isn't there can't be given
    std::string text, lock_text;              // what it adds to the grade before: places, ranks
    FIELDS(id, name, min, max, reward, impact, text, lock_text);
    // Three grades share an emblem: 先锋军团II has the second quality and 锋.
    int tier() const { return (id + 2) / 3; }
    std::string character() const { return Text::getChar(name, 2); }
};

// What members get for their own prestige of the season.
struct LegionQuarterlyPersonConfig : Table<LegionQuarterlyPersonConfig> {
    int id = 0;
    int min = 0;  // prestige
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, min, reward);
};

// What a legion may pledge to do in a war. Those for the emperor's have ids above 100.
struct LegionAdvancedTaskConfig : Table<LegionAdvancedTaskConfig> {
    int id = 0;
    GameMapType type = GameMapType::kNone;
    int factor = 1;    // 1 to 3, the easiest first
    int progress = 0;  // the goal
    ProgressType progress_type = ProgressType::kCitiesHeld;
    int key1 = 0;  // for the server alone
    std::vector<std::pair<int, int>> reward;
    std::string factor_text, task_text;
    FIELDS(id, type, factor, progress, progress_type, key1, reward, factor_text, task_text);
};
