#pragma once

#include <vector>

#include "Rank/RankType.h"
#include "proto/Rank.pb.h"

// Returns all places of a ranking, with players and computer-controlled lords.
std::vector<msg::msgrankrank> boardOf(RankType type);
