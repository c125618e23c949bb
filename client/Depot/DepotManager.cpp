#include "Depot/DepotManager.h"

// The bag arrives with the inventory; until then the player holds nothing.
int64_t DepotManager::getItemOrResCount(int) const { return 0; }
int64_t DepotManager::getUidByItemId(int) const { return 0; }
