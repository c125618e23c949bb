#pragma once

#include <vector>

#include "Server.h"
#include "items/Items.h"

// The boxes that matches and missions pay with lie in six slots until they are opened.
inline constexpr int kWarBoxSlots = 6;

// A row of WarBoxConfig, into the first free slot. False when there is none. The client asks for them by itself.
bool addWarBox(Peer& peer, int id);
// Those that a day leaves unclaimed join the ones that wait since earlier days, and these take the free slots. During
// the day slots are free for what it brings itself.
void leaveWarBoxes(Peer& peer, const std::vector<int>& ids);
// So many pieces of one hero of that quality who can be recruited.
ItemCounts drawPieces(int quality, int count);
