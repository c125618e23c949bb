#pragma once

#include "war/War.h"
#include "war/WarSignUp.h"

inline constexpr int kLegionWar = 1;  // a row of PlayTypeConfig

bool fightsInLegionWar(Peer& peer);  // now: his legion was signed up
const WarsOfWeek<War>& legionWars();
