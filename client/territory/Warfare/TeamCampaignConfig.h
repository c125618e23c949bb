#pragma once

#include <string>
#include <vector>

#include "Metadatas/Table.h"

// The campaigns of the drill ground.
struct TeamCampaignConfig : Table<TeamCampaignConfig> {
    int id = 0;
    std::string name, desc;
    std::vector<int> change_cost;  // of the day's first, second ... further challenge, in diamonds
    static constexpr const char* kName = "TeamCampaignConfig";
    static void bind(Columns<TeamCampaignConfig>& c) {
        c("id", &TeamCampaignConfig::id)("name", &TeamCampaignConfig::name)("desc", &TeamCampaignConfig::desc);
        c("change_cost", &TeamCampaignConfig::change_cost);
    }
};
