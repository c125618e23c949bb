#pragma once

#include "proto/type2.pb.h"

// Returns random attributes and skills for a rune of this type. With `isRareSure`, rare skills are chosen before common
// ones.
msg::msgrunestone_info castRune(int typeId, bool isRareSure = false);
