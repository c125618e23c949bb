#pragma once

#include "RedDot/RedDotManager.h"

// Adds a reason for the red dot of a tab of the player's legion. A tab can have several reasons, and its dot is visible
// while one of them is true. The legion's button on the home screen shows a red dot, too.
//
//   static const FamilyTabDot tabDot("build", {family_change, family_build_change}, checkAllFamilyBuilding);
struct FamilyTabDot {
    FamilyTabDot(const std::string& tab, const std::vector<EventKey>& events, const std::function<bool()>& check);
};
