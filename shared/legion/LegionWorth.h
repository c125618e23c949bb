#pragma once

#include <algorithm>

#include "shared/legion/FamilyTables.h"

// Effects of a legion's level that depend only on tables. The client and the development server use them.
namespace LegionWorth {

// Returns the maximum number of members. The council hall adds places to it, whether its upkeep is paid or not.
inline int maxMembersAt(int level) {
    const int highest = FamilyLevelConfig::rows().back().id;
    const auto hall = LegionBuildingConfig::of(FamilyBuildType::kYiShiTing, std::min(level, highest));
    const double added = hall ? hall->getPrerogative(FamilyPrerogativeType::kPeopleNum) : 0;
    return FamilyLevelConfig::of(level).limit + static_cast<int>(added);
}

}  // namespace LegionWorth
