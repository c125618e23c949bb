#pragma once

#include "war/LegionWar.h"
#include "war/WarSignUp.h"

inline constexpr int kLegionWar = 1;  // a row of PlayTypeConfig

bool fightsInLegionWar(Peer& peer);  // true while the map of the war is open, if the player's legion takes part
const WarsOfWeek<LegionWar>& legionWars();
