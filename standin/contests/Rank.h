#pragma once

#include <vector>

#include "Rank/RankType.h"
#include "proto/Rank.pb.h"

// A board from its first place on: everybody, players too, where his level, office or victories put him.
std::vector<msg::msgrankrank> boardOf(RankType type);
