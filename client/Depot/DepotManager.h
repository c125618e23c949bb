#pragma once

#include <cstdint>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// What the player holds: items, and the currencies that stand on the player record.
class DepotManager : public Listener, public Singleton<DepotManager> {
public:
    int64_t getItemOrResCount(int itemId) const;
    bool isItemOrResEnough(int itemId, int64_t count) const { return getItemOrResCount(itemId) >= count; }
    // One stack of the item, which requests name as their material; 0 when there is none.
    int64_t getUidByItemId(int itemId) const;
};
