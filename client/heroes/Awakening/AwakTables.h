#pragma once

#include <string>
#include <vector>

#include "Hero/HeroTables.h"

// The stages of a hero's awakening. They are found by hero and stage: see HeroAwak.h.
struct AwakeConfig : Table<AwakeConfig> {
    int id = 0, stage = 0, hero_id = 0;
    std::string name;
    int awake_level = 0;  // the hero's, from which on he can work at it
    std::string stage_count_name, stage_name;
    std::vector<int> paragraph_array;  // its star positions
    ItemPairs need_item, awake_reback_item;
    AttrPairs arg, awake_skill_arg;                  // what awakening it gives
    std::string awake_skill_title, awake_skill_des;  // of the latter
    std::vector<double> perfect;                     // shares of all its levels
    AttrPairs perfect_arg;                           // what each of them gives
    FIELDS(id, stage, hero_id, name, awake_level, stage_count_name, stage_name, paragraph_array, need_item,
           awake_reback_item, arg, awake_skill_arg, awake_skill_title, awake_skill_des, perfect, perfect_arg);
};

// The star positions, which all heroes share.
struct ParagraphConfig : Table<ParagraphConfig> {
    int id = 0;
    std::string name;
    int maxlevel = 1;
    int unlock_Paragraphlevel = 0;  // that the position before it has to reach; -1: it opens with its stage
    FIELDS(id, name, maxlevel, unlock_Paragraphlevel);
};

// What a level of a position gives a hero, and costs him when he wants to be sure of it.
struct ParagraphLevelConfig : Table<ParagraphLevelConfig> {
    int id = 0, hero_id = 0, paragraph = 0, paragraph_level = 0;
    AttrPairs arg;
    ItemPairs need_item, reback_item;
    double probability = 1;
    int luckycount = 0;  // failures after which the server lets him succeed
    FIELDS(id, hero_id, paragraph, paragraph_level, arg, need_item, reback_item, probability, luckycount);
};
