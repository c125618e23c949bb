#pragma once

#include <vector>

#include "Server.h"
#include "items/Items.h"

// War boxes (战箱) are rewards of matches and missions. They stay in six slots until the player opens them.
inline constexpr int kWarBoxSlots = 6;

// Puts a box into the first free slot. `id` is a row of WarBoxConfig. Returns false if all slots are full. The client
// isn't informed, because it requests the list itself.
bool addWarBox(Peer& peer, int id);
// Adds the boxes that the player hasn't claimed at the end of the day. They wait in a queue and fill the free slots
// now. During the day, free slots are for new boxes.
void leaveWarBoxes(Peer& peer, const std::vector<int>& ids);
// Returns `count` fragments of a random hero of this quality who can be recruited.
ItemCounts drawPieces(int quality, int count);
