#pragma once

#include "Server.h"

int saintLevelOf(Peer& peer);     // which all his heroes share
int saintLevelBy(int64_t power);  // that this much reaches
