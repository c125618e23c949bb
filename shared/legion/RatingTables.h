#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Util/Text.h"
#include "shared/activities/MissionTypes.h"
#include "shared/war/GameMap.h"

// The grades of legions, and the prestige in a season that each requires.
struct LegionRankScoreConfig : Table<LegionRankScoreConfig> {
    int id = 0;  // from 1 without gaps
    std::string name;
    std::string icon;                         // final picture of the emblem
    int min = 0, max = 0;                     // prestige
    std::vector<std::pair<int, int>> reward;  // season reward; most grades have none
    // Military ranks that the legion can give, and how many members can hold each.
    std::vector<std::pair<int, int>> impact;
    std::string text, lock_text;  // what the grade adds: more places in ranks, and new ranks
    FIELDS(id, name, icon, min, max, reward, impact, text, lock_text);
    // Each emblem has three grades. For example, 先锋军团II has an emblem of quality 2 with the character 锋.
    int tier() const { return (id + 2) / 3; }
    std::string character() const { return Text::getChar(name, 2); }
};

// Season rewards for the prestige that a member has earned himself.
struct LegionQuarterlyPersonConfig : Table<LegionQuarterlyPersonConfig> {
    int id = 0;
    int min = 0;  // prestige
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, min, reward);
};

// The pledges (投名状), goals of a legion for a war. Those for the emperor war have ids above 100.
struct LegionAdvancedTaskConfig : Table<LegionAdvancedTaskConfig> {
    int id = 0;
    GameMapType type = GameMapType::kNone;
    int factor = 1;    // difficulty from 1 to 3; 1 is the easiest
    int progress = 0;  // the goal
    ProgressType progress_type = ProgressType::kCitiesHeld;
    int key1 = 0;  // only used by the server
    std::vector<std::pair<int, int>> reward;
    std::string factor_text, task_text;
    FIELDS(id, type, factor, progress, progress_type, key1, reward, factor_text, task_text);
};
