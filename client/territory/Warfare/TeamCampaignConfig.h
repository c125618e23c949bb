#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Warfare/WarfareManager.h"

// The campaigns of the drill ground.
struct TeamCampaignConfig : Table<TeamCampaignConfig> {
    int id = 0;
    WarfareType type = WarfareType::kSingle;
    int display_order = 1;  // among those of its type
    std::string name, desc;
    std::vector<int> change_cost;  // of the day's first, second ... further challenge, in diamonds
    static void bind(Columns<TeamCampaignConfig>& c) {
        c("id", &TeamCampaignConfig::id)("name", &TeamCampaignConfig::name)("desc", &TeamCampaignConfig::desc);
        c("change_cost", &TeamCampaignConfig::change_cost)("tpye", &TeamCampaignConfig::type);
        c("display_order", &TeamCampaignConfig::display_order);
    }
};

// What the points that are earned in a campaign bring.
struct CampaignBoxConfig : Table<CampaignBoxConfig> {
    int id = 0, campaign_id = 0, jifen = 0;
    std::vector<std::pair<int, int>> reward;
    static void bind(Columns<CampaignBoxConfig>& c) {
        c("id", &CampaignBoxConfig::id)("campaign_id", &CampaignBoxConfig::campaign_id);
        c("jifen", &CampaignBoxConfig::jifen)("reward", &CampaignBoxConfig::reward);
    }
};

// The mythical beasts that can be hunted. Their ids are none of a campaign.
struct MythicalCampaignConfig : Table<MythicalCampaignConfig> {
    int id = 0, hard = 1;
    std::string name;
    static void bind(Columns<MythicalCampaignConfig>& c) {
        c("id", &MythicalCampaignConfig::id)("hard", &MythicalCampaignConfig::hard);
        c("name", &MythicalCampaignConfig::name);
    }
};
