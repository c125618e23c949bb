#pragma once

#include "proto/type2.pb.h"

// What a new stone carries: as many different attributes of its position as it has quality, each with a quality and a
// value of its own.
msg::msg_alabaster_info rollInscription(int typeId);
