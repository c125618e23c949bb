#pragma once

#include "proto/type2.pb.h"

// What a new rune of a kind can do. A rare thing that was added makes rare skills come first.
msg::msgrunestone_info castRune(int typeId, bool isRareSure = false);
