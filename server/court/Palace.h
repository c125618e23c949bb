#pragma once

#include <cstdint>

#include "proto/KingWarSignUp.pb.h"

// Adds the results of a rescue war to the rankings of the hall. The new leader of a ranking gets a reward by mail.
void honourLeaders(const msg::msgs13516& result);
