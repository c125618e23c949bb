#pragma once

#include <algorithm>

#include "Player/GamePlayer.h"

// Returns the seconds until a server time, for countdowns; 0 if it has passed.
inline int64_t secondsUntil(int64_t time) { return std::max<int64_t>(0, time - serverTime()); }
