#pragma once

#include "RedDot/RedDotManager.h"

// A reason for the red dot of a tab of the player's legion; a tab can have several. While one of them is lit, so is the
// home screen's button.
//
//   static const FamilyTabDot science("keji", {family_science_changed}, [] { return canResearch(); });
struct FamilyTabDot {
    FamilyTabDot(const std::string& tab, const std::vector<EventKey>& events, const std::function<bool()>& check);
};
