#pragma once

#include "Server.h"
#include "shared/territory/TerrTypes.h"

// Returns the level of a building in the lord's territory (封地). If there are several buildings of this type, `index`
// selects one of them; 0 returns the highest level.
int buildingLevel(Peer& peer, TerrBuildType type, int index = 0);
// Lets the lord upgrade a building in this queue until the given server time in seconds.
void openBuildQueue(Peer& peer, int queue, int64_t until);
