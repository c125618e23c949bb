#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/heroes/AttributeMap.h"

// The army arrays (军阵).
struct ArmyTacticalConfig : Table<ArmyTacticalConfig> {
    int id = 0;
    std::string name;
    int open_level = 0;  // required lord level
    std::string icon, icon_name;
    std::string icon_word;  // the character on the disc and the flag of this array
    int max_level = 50, max_stage = 5;
    FIELDS(id, name, open_level, icon, icon_name, icon_word, max_level, max_stage);
};

// A level of an army array. The id is 1000 x the array + the level; levels begin with 0. The ranges of fight power
// follow each other without gaps.
struct ArmyTacticalLevelConfig : Table<ArmyTacticalLevelConfig> {
    int id = 0;
    int armytactical_id = 0, level = 0;
    // The next level needs more fight power than the maximum.
    int levelup_fightpower_min = 0, levelup_fightpower_max = 0;
    std::vector<std::pair<int, double>> levelup_arg;  // attributes for every hero
    FIELDS(id, armytactical_id, level, levelup_fightpower_min, levelup_fightpower_max, levelup_arg);
    static Found<ArmyTacticalLevelConfig> of(int array, int level) { return find(keyOf(array, 1000, level)); }
};

// A stage (阶) of an army array. The id is 1000 x the array + the stage; stages begin with 0.
struct ArmyTacticalStageConfig : Table<ArmyTacticalStageConfig> {
    int id = 0;
    int armytactical_id = 0, stage = 0;
    int stageup_level = 0;  // lord level that this stage requires
    std::vector<std::pair<int, int>> stageup_cost;
    int promote_percentage = 100;  // factor for the attributes of the level, in percent
    FIELDS(id, armytactical_id, stage, stageup_level, stageup_cost, promote_percentage);
    static Found<ArmyTacticalStageConfig> of(int array, int stage) { return find(keyOf(array, 1000, stage)); }
};

// Returns the attributes that an array adds to every hero. The client and the development server use this function.
inline AttributeMap armyArrayAttr(int array, int level, int stage) {
    const auto levelRow = ArmyTacticalLevelConfig::of(array, level);
    const auto stageRow = ArmyTacticalStageConfig::of(array, stage);
    AttributeMap attrs;
    if (!levelRow || !stageRow) return attrs;
    for (const auto& [attrId, value] : levelRow->levelup_arg)
        attrs[attrId] = value * stageRow->promote_percentage / 100;
    return attrs;
}
