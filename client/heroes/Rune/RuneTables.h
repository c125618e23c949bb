#pragma once

#include <string>

#include "Depot/ItemTables.h"

// The skills that runes carry, by their passive skill.
struct RuneSkillConfig : Table<RuneSkillConfig> {
    int id = 0;
    int quality = 1;  // 1 to 3
    bool isRare = false;
    int icon = 0;
    std::string title, description, ways;
    static void bind(Columns<RuneSkillConfig>& c) {
        c("passive_id", &RuneSkillConfig::id)("quality", &RuneSkillConfig::quality);
        c("if_rare", &RuneSkillConfig::isRare)("icon", &RuneSkillConfig::icon)("title", &RuneSkillConfig::title);
        c("dec_1", &RuneSkillConfig::description)("dec_2", &RuneSkillConfig::ways);
    }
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
    static void bind(Columns<RuneSynthesisConfig>& c) {
        c("id", &RuneSynthesisConfig::id)("per_synthesis_failure", &RuneSynthesisConfig::failure);
        c("cost", &RuneSynthesisConfig::cost)("rare_item", &RuneSynthesisConfig::rareItem);
        c("des", &RuneSynthesisConfig::des)("attribute_num", &RuneSynthesisConfig::attributeNum);
        c("skill_combination_weigh", &RuneSynthesisConfig::skills);
    }
};

// The chance of a making, by how many runes go in.
struct RuneProbabilityConfig : Table<RuneProbabilityConfig> {
    int id = 0;
    double radio = 0;
    static void bind(Columns<RuneProbabilityConfig>& c) {
        c("id", &RuneProbabilityConfig::id)("radio", &RuneProbabilityConfig::radio);
    }
};

// Skills that come together, by their quality.
struct SkillLibraryConfig : Table<SkillLibraryConfig> {
    int id = 0;
    std::vector<int> qualities;
    static void bind(Columns<SkillLibraryConfig>& c) {
        c("id", &SkillLibraryConfig::id)("skill_combination", &SkillLibraryConfig::qualities);
    }
};
