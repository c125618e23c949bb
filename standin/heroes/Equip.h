#pragma once

#include "items/Items.h"

// The washing of a piece of equipment begins anew. Tells all the experience that it had.
int endWashing(Peer& peer, int64_t pieceUid);
