#pragma once

#include "shared/heroes/HeroTables.h"

// The skill books. PassiveSkillTakeConfig contains the effect of each skill under the same id.
struct PassiveSkillConfig : Table<PassiveSkillConfig> {
    int id = 0;
    int quality = 0;        // 1: common (低级), 2: advanced (高级) or unique (无双)
    int equipment_num = 0;  // maximum number of heroes who can have the skill
    FIELDS(named("passive_id", id), quality, equipment_num);
};

// The price of a slot reset, by the number of earlier resets. The first reset is free.
struct ResetSkillConfig : PriceTable<ResetSkillConfig> {};
