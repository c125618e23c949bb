#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// The skills that runes carry, by their passive skill.
struct RuneSkillConfig : Table<RuneSkillConfig> {
    int id = 0;
    int quality = 1;  // 1 to 3
    std::string title, description;
    static constexpr const char* kName = "RuneSkillConfig";
    static void bind(Columns<RuneSkillConfig>& c) {
        c("passive_id", &RuneSkillConfig::id)("quality", &RuneSkillConfig::quality);
        c("title", &RuneSkillConfig::title)("dec_1", &RuneSkillConfig::description);
    }
    // In the colours of items: blue, orange, red.
    int shownQuality() const { return quality == 1 ? 3 : quality == 2 ? 5 : 6; }
};
