#pragma once

#include <string>

#include "Item/ItemTables.h"

// The skills that runes carry, by their passive skill.
struct RuneSkillConfig : Table<RuneSkillConfig> {
    int id = 0;
    int quality = 1;  // 1 to 3
    bool isRare = false;
    int icon = 0;
    std::string title, description, ways;
    FIELDS(named("passive_id", id), quality, named("if_rare", isRare), icon, title, named("dec_1", description),
           named("dec_2", ways));
    // In the colours of items: blue, orange, red.
    int shownQuality() const { return quality == 1 ? 3 : quality == 2 ? 5 : 6; }
};

// What can be made of a rune, and what it can come out as.
struct RuneSynthesisConfig : Table<RuneSynthesisConfig> {
    int id = 0;
    ItemPairs failure;   // what each rune of a failed making gives back
    ItemPairs cost;      // of casting it anew
    ItemPairs rareItem;  // one more, if the player wants
    std::string des;     // its attributes, in words
    int attributeNum = 0;
    std::vector<std::pair<int, int>> skills;  // rows of SkillLibraryConfig and their weights
    FIELDS(id, named("per_synthesis_failure", failure), cost, named("rare_item", rareItem), des,
           named("attribute_num", attributeNum), named("skill_combination_weigh", skills));
};

// The chance of a making, by how many runes go in.
struct RuneProbabilityConfig : Table<RuneProbabilityConfig> {
    int id = 0;
    double radio = 0;
    FIELDS(id, radio);
};

// Skills that come together, by their quality.
struct SkillLibraryConfig : Table<SkillLibraryConfig> {
    int id = 0;
    std::vector<int> qualities;
    FIELDS(id, named("skill_combination", qualities));
};
