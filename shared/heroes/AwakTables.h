#pragma once

#include <string>
#include <vector>

#include "shared/heroes/HeroTables.h"

// A stage of a hero's awakening (觉醒). HeroAwak finds the row by hero and stage.
struct AwakeConfig : Table<AwakeConfig> {
    int id = 0, stage = 0, hero_id = 0;
    std::string name;
    int awake_level = 0;  // hero level that the stage requires
    std::string stage_count_name, stage_name;
    std::vector<int> paragraph_array;  // ids of its star positions
    ItemPairs need_item, awake_reback_item;
    AttrPairs arg, awake_skill_arg;                  // what the awakening of the stage gives
    std::string awake_skill_title, awake_skill_des;  // the special effect in words; see getAwakeTitle()
    std::vector<double> perfect;                     // shares of all star levels that give a bonus
    AttrPairs perfect_arg;                           // the bonus for each of these shares
    FIELDS(id, stage, hero_id, name, awake_level, stage_count_name, stage_name, paragraph_array, need_item,
           awake_reback_item, arg, awake_skill_arg, awake_skill_title, awake_skill_des, perfect, perfect_arg);
};

// The star positions (星位), which are the same for all heroes.
struct ParagraphConfig : Table<ParagraphConfig> {
    int id = 0;
    std::string name;
    int maxlevel = 1;
    // Level of the previous position that opens this one; -1: open from the start of the stage.
    int unlock_Paragraphlevel = 0;
    FIELDS(id, name, maxlevel, unlock_Paragraphlevel);
};

// A level of a star position: its attributes, and the price of an attempt with a chance of 100 %.
struct ParagraphLevelConfig : Table<ParagraphLevelConfig> {
    int id = 0, hero_id = 0, paragraph = 0, paragraph_level = 0;
    AttrPairs arg;
    ItemPairs need_item, reback_item;
    double probability = 1;
    int luckycount = 0;  // number of failures after which the next attempt succeeds
    FIELDS(id, hero_id, paragraph, paragraph_level, arg, need_item, reback_item, probability, luckycount);
};
