#pragma once

#include <cstdint>

#include "proto/KingWarSignUp.pb.h"

// The leaders of a rescue war that has ended come into the hall, and are paid for it. Of several wars at the same time
// the best ones do.
void honourLeaders(int64_t fightTime, const msg::msgs13516& result);
