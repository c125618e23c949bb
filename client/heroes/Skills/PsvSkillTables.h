#pragma once

#include "Hero/HeroTables.h"

// The books that heroes can learn from. What a skill does is in PassiveSkillTakeConfig, under the same id.
struct PassiveSkillConfig : Table<PassiveSkillConfig> {
    int id = 0;
    int quality = 0;        // 1: ordinary, 2: advanced
    int equipment_num = 0;  // how many heroes can have learned it at the same time
    FIELDS(named("passive_id", id), quality, equipment_num);
};

// By how many resets of slots there were before; the first one is free.
struct ResetSkillConfig : PriceTable<ResetSkillConfig> {};
