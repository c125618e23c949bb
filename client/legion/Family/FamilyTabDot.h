#pragma once

#include "RedDot/RedDotManager.h"

// The red dot of a tab of the player's legion. While one of them is lit, so is the home screen's button.
//
//   static const FamilyTabDot science("keji", {family_science_changed}, [] { return canResearch(); });
struct FamilyTabDot {
    FamilyTabDot(const std::string& tab, std::vector<EventKey> events, std::function<bool()> check);
};
