#pragma once

#include <algorithm>

#include "Player/GamePlayer.h"

// What a countdown to that server time shows; 0 once it has passed.
inline int64_t secondsUntil(int64_t time) { return std::max<int64_t>(0, time - serverTime()); }
