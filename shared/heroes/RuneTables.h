#pragma once

#include <string>

#include "shared/items/ItemTables.h"

// The skills of runes. The id is that of the passive skill.
struct RuneSkillConfig : Table<RuneSkillConfig> {
    int id = 0;
    int quality = 1;  // 1: common (低级), 2: advanced (高级), 3: unique (无双)
    bool isRare = false;
    int icon = 0;
    std::string title, description, ways;
    FIELDS(named("passive_id", id), quality, named("if_rare", isRare), icon, title, named("dec_1", description),
           named("dec_2", ways));
    // The corresponding quality of items, for the colours: blue, orange or red.
    int shownQuality() const { return quality == 1 ? 3 : quality == 2 ? 5 : 6; }
};

// The kinds of runes, with the price for recasting them and the items that the player gets if combining fails.
struct RuneSynthesisConfig : Table<RuneSynthesisConfig> {
    int id = 0;
    ItemPairs failure;   // returned for each rune if combining fails
    ItemPairs cost;      // price for recasting (重铸)
    ItemPairs rareItem;  // optional additional price, which makes rare skills more likely
    std::string des;     // description of its attributes
    int attributeNum = 0;
    std::vector<std::pair<int, int>> skills;  // ids of SkillLibraryConfig and their weights
    FIELDS(id, named("per_synthesis_failure", failure), cost, named("rare_item", rareItem), des,
           named("attribute_num", attributeNum), named("skill_combination_weigh", skills));
};

// The chance of success when combining runes. The id is the number of runes.
struct RuneProbabilityConfig : Table<RuneProbabilityConfig> {
    int id = 0;
    double radio = 0;
    FIELDS(id, radio);
};

// The combinations of skills that runes can have. `qualities` contains the quality of each skill.
struct SkillLibraryConfig : Table<SkillLibraryConfig> {
    int id = 0;
    std::vector<int> qualities;
    FIELDS(id, named("skill_combination", qualities));
};
