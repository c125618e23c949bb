#pragma once

#include <memory>

#include "Pictures/ThemePeople.h"

namespace Theme {

// Returns the flag of a troop in a battle, without letters. `letters` is the number of letters that must fit on it, one
// below the other. `scale`: see Art.
std::shared_ptr<Texture> troopFlag(int letters, Country country, float scale);

}  // namespace Theme
