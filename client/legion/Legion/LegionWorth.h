#pragma once

#include <algorithm>

#include "Legion/FamilyTables.h"

// What a legion's level gives, by the tables alone: for the client's models and for the game server for development.
namespace LegionWorth {

// What the council hall of that level adds counts whatever its state.
inline int maxMembersAt(int level) {
    const int highest = FamilyLevelConfig::rows().back().id;
    const auto* hall = LegionBuildingConfig::of(FamilyBuildType::kYiShiTing, std::min(level, highest));
    const double added = hall ? hall->getPrerogative(FamilyPrerogativeType::kPeopleNum) : 0;
    return FamilyLevelConfig::of(level).limit + static_cast<int>(added);
}

}  // namespace LegionWorth
