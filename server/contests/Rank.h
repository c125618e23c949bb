#pragma once

#include <vector>

#include "proto/Rank.pb.h"
#include "shared/contests/RankType.h"

// Returns a ranking of players and computer-controlled lords, or of legions. The best come first.
std::vector<msg::msgrankrank> boardOf(RankType type);
