#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Metadatas/TableRows.h"

// The army arrays.
struct ArmyTacticalConfig : Table<ArmyTacticalConfig> {
    int id = 0;
    std::string name;
    int open_level = 0;  // of the lord
    std::string icon, icon_name;
    std::string icon_word;  // marks the heroes of the array
    int max_level = 50, max_stage = 5;
    FIELDS(id, name, open_level, icon, icon_name, icon_word, max_level, max_stage);
};

// 1000 x the array + its level, from 0 on. The bands of power follow each other without a gap.
struct ArmyTacticalLevelConfig : Table<ArmyTacticalLevelConfig> {
    int id = 0;
    int armytactical_id = 0, level = 0;
    int levelup_fightpower_min = 0, levelup_fightpower_max = 0;  // the next level takes more than this
    std::vector<std::pair<int, double>> levelup_arg;             // for every hero
    FIELDS(id, armytactical_id, level, levelup_fightpower_min, levelup_fightpower_max, levelup_arg);
    static const ArmyTacticalLevelConfig* of(int array, int level) { return find(keyOf(array, 1000, level)); }
};

// 1000 x the array + its stage, from 0 on.
struct ArmyTacticalStageConfig : Table<ArmyTacticalStageConfig> {
    int id = 0;
    int armytactical_id = 0, stage = 0;
    int stageup_level = 0;  // of the lord, to reach this stage
    std::vector<std::pair<int, int>> stageup_cost;
    int promote_percentage = 100;  // of what the level gives
    FIELDS(id, armytactical_id, stage, stageup_level, stageup_cost, promote_percentage);
    static const ArmyTacticalStageConfig* of(int array, int stage) { return find(keyOf(array, 1000, stage)); }
};

// What an array gives every hero, by the tables alone: for the client and for the game server for development.
inline AttributeMap armyArrayAttr(int array, int level, int stage) {
    const auto* levelRow = ArmyTacticalLevelConfig::of(array, level);
    const auto* stageRow = ArmyTacticalStageConfig::of(array, stage);
    AttributeMap attrs;
    if (!levelRow || !stageRow) return attrs;
    for (const auto& [attrId, value] : levelRow->levelup_arg)
        attrs[attrId] = value * stageRow->promote_percentage / 100;
    return attrs;
}
