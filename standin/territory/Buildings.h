#pragma once

#include "Buildings/TerrTypes.h"
#include "Server.h"

// The level of a building of the lord's territory. There may be several of a kind: by default of the highest one.
int buildingLevel(Peer& peer, TerrBuildType type, int index = 0);
// Buildings can be raised in this queue until then.
void openBuildQueue(Peer& peer, int queue, int64_t until);
