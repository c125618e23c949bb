#pragma once

#include "items/Items.h"

// What a rebirth gives back for the washing of a piece of equipment, which then begins anew.
ItemCounts undoWashing(Peer& peer, const msg::msgbagitem& piece);
