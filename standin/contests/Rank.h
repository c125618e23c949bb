#pragma once

#include <vector>

#include "Rank/RankType.h"
#include "proto/Rank.pb.h"

// A board from its first place on: everybody, players too, where his level, office or victories put him. Of one server,
// or of all with 0.
std::vector<msg::msgrankrank> boardOf(RankType type, int serverId = 0);
