#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "DrillGround/WarfareTeam.h"
#include "Metadatas/TableRows.h"

// The campaigns of the drill ground.
struct TeamCampaignConfig : Table<TeamCampaignConfig> {
    int id = 0;
    WarfareType type = WarfareType::kSingle;
    int display_order = 1;  // among those of its type
    int open_level = 1;
    std::string name, desc, foe;   // who leads the enemy
    std::string panel;             // the dialog of one that is fought alone,
    nlohmann::json arg;            // and with what it opens
    std::vector<int> change_cost;  // of the day's first, second ... further challenge, in diamonds
    FIELDS(id, name, desc, foe, panel, arg, open_level, change_cost, named("tpye", type), display_order);
};

// How many fit into a room; `copyId` as WarfareTeam has it.
inline int placesIn(TeamType type, int copyId) {
    const auto* row = type == TeamType::kWarTeam ? TeamCampaignConfig::find(copyId) : nullptr;
    const bool isForTwo = type != TeamType::kWarTeam || (row && row->type == WarfareType::kForTwo);
    return isForTwo ? 2 : 3;
}

// What the points that are earned in a campaign bring.
struct CampaignBoxConfig : Table<CampaignBoxConfig> {
    int id = 0, campaign_id = 0, jifen = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, campaign_id, jifen, reward);
};

inline constexpr int kBeastCampaign = 11;  // stands for all of them where a campaign is named

// The mythical beasts that can be hunted. Their ids are none of a campaign.
struct MythicalCampaignConfig : Table<MythicalCampaignConfig> {
    int id = 0, hard = 1;
    std::string name;
    FIELDS(id, hard, name);
};
