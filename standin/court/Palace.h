#pragma once

#include <cstdint>

#include "proto/KingWarSignUp.pb.h"

// The leaders of a rescue war that has ended come into the hall, and are paid for it: of all that players have fought,
// the best ones.
void honourLeaders(const msg::msgs13516& result);
