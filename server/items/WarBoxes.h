#pragma once

#include <vector>

#include "Server.h"
#include "items/Items.h"

// War boxes (宝箱) are rewards of matches and missions. They stay in six slots until the player opens them.
inline constexpr int kWarBoxSlots = 6;

// Puts a box into the first free slot. `id` is a row of WarBoxConfig. Returns false if all slots are full. The client
// isn't informed, because it requests the list itself.
bool addWarBox(Peer& peer, int id);
// Gives the boxes of a match. If no slot is free, the boxes are kept until the end of the day.
void winWarBoxes(Peer& peer, std::vector<int> ids);
// Called at the end of each day with the boxes that the player hasn't claimed. The free slots are filled first with the
// boxes of matches, then with these. If no slot is free, the boxes are kept, and the next call tries again.
void leaveWarBoxes(Peer& peer, const std::vector<int>& ids);
// Returns `count` fragments of a random hero of this quality who can be recruited.
ItemCounts drawPieces(int quality, int count);
