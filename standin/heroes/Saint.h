#pragma once

#include "Server.h"

int saintLevelOf(Peer& peer);     // the lord's saint level
int saintLevelBy(int64_t power);  // the level for this fight power of the strongest heroes
