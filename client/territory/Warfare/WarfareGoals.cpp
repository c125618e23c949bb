/*
 * Turns a campaign's id and level into the goal that a room shows: its type, name, difficulty and
 * number of seats.
 */
#include "Serialize.h"
#include "Warfare/TeamCampaignConfig.h"

// What the rooms of the drill ground fight for.

static const TeamKind campaigns(TeamType::kWarTeam, [](int copyId, int copyLevel) {
    // Type 2 gives two seats and type 3 gives three, as does a chief (5).
    constexpr int kForTwo = 2, kMost = 3;
    // For the beasts, copyLevel is the id of a row, and the difficulty comes from that row.
    if (const auto* beast = copyId == kBeastCampaign ? MythicalCampaignConfig::find(copyLevel) : nullptr) {
        return WarfareGoal{.type = static_cast<int>(WarfareType::kAnimal),
                           .name = beast->name,
                           .hardDesc = Serialize::format("Warfare_hard", beast->hard),
                           .maxPeople = kMost};
    }
    const auto* row = TeamCampaignConfig::find(copyId);
    if (!row) return WarfareGoal();
    const int type = static_cast<int>(row->type);
    const bool hasLevels = row->type != WarfareType::kBoss && copyLevel > 0;
    return WarfareGoal{.type = type,
                       .name = row->name,
                       .hardDesc = hasLevels ? Serialize::format("Warfare_hard", copyLevel) : "",
                       .maxPeople = type == kForTwo ? kForTwo : kMost};
});
