#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/campaigns/TeamTypes.h"

// The campaigns of the drill ground (校场征战).
struct TeamCampaignConfig : Table<TeamCampaignConfig> {
    int id = 0;
    WarfareType type = WarfareType::kSingle;
    int display_order = 1;  // order among the campaigns of this type
    int open_level = 1;
    std::string name, desc, foe;   // foe: leader of the enemy
    std::string panel;             // dialog of a campaign that a lord fights alone
    nlohmann::json arg;            // arguments of this dialog
    std::vector<int> change_cost;  // price in diamonds of the first, second ... extra challenge on one day
    FIELDS(id, name, desc, foe, panel, arg, open_level, change_cost, named("tpye", type), display_order);
};

// Returns the number of places in a room. `copyId` is the id of the campaign. For the towers, it doesn't matter.
inline int placesIn(TeamType type, int copyId) {
    const auto row = type == TeamType::kWarTeam ? TeamCampaignConfig::find(copyId) : nullptr;
    const bool isForTwo = type != TeamType::kWarTeam || (row && row->type == WarfareType::kForTwo);
    return isForTwo ? 2 : 3;
}

// The reward boxes for the points that a player earns in a campaign on one day.
struct CampaignBoxConfig : Table<CampaignBoxConfig> {
    int id = 0, campaign_id = 0, jifen = 0;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, campaign_id, jifen, reward);
};

inline constexpr int kBeastCampaign = 11;  // campaign id of all beasts in the messages of the server

// The beasts (神兽) that players can hunt. Their ids differ from those of the campaigns.
struct MythicalCampaignConfig : Table<MythicalCampaignConfig> {
    int id = 0, hard = 1;
    std::string name;
    FIELDS(id, hard, name);
};
