#include "DrillGround/WarfareTeam.h"
#include "Serialize.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/territory/TerrRobberConfig.h"

// Describes what the rooms of the drill ground fight for.

namespace {

WarfareGoal describe(int copyId, int copyLevel, int copyKey) {
    if (const auto beast = copyId == kBeastCampaign ? MythicalCampaignConfig::find(copyLevel) : nullptr) {
        return {.type = static_cast<int>(WarfareType::kAnimal),
                .name = beast->name,
                .hardDesc = Serialize::format("Warfare_hard", beast->hard),
                .foe = beast->name};
    }
    const auto row = TeamCampaignConfig::find(copyId);
    if (!row) return {};
    const int type = static_cast<int>(row->type);
    if (row->type == WarfareType::kBoss) {
        // The chief can belong to another lord, so he is looked up in the table and not among the player's own chiefs.
        const auto chief = PersonalBossConfig::find(copyKey);
        return {.type = type,
                .name = row->name,
                .foe = chief ? chief->name : "",
                .strength = chief ? Serialize::text("Robber_hard" + std::to_string(chief->difficulty)) : ""};
    }
    return {.type = type,
            .name = row->name,
            .hardDesc = copyLevel > 0 ? Serialize::format("Warfare_hard", copyLevel) : "",
            .foe = row->foe};
}

const TeamKind campaignsKind(TeamType::kWarTeam, {describe, "Warfare.TeamWarfarePanel"});

}  // namespace
