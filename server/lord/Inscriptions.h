#pragma once

#include "proto/type2.pb.h"

// Draws the attributes of a new inscription. A higher quality gives more attributes. Each has its own random quality
// and value.
msg::msg_alabaster_info rollInscription(int typeId);
