#pragma once

#include "Server.h"

int saintLevelOf(Peer& peer);
int saintLevelBy(int64_t power);  // the saint level that this fight power reaches
