#pragma once

#include "war/War.h"
#include "war/WarSignUp.h"

inline constexpr int kLegionWar = 1;  // a row of PlayTypeConfig

bool fightsInLegionWar(Peer& peer);  // true during the fighting, if his legion takes part
const WarsOfWeek<War>& legionWars();
