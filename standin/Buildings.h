#pragma once

#include "Server.h"
#include "Territory/TerrTypes.h"

// The level of a building of the lord's territory, of the highest one where there are several.
int buildingLevel(Peer& peer, TerrBuildType type);
// Buildings can be raised in this queue until then.
void openBuildQueue(Peer& peer, int queue, int64_t until);
