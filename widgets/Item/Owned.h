#pragma once

#include <cstdint>

#include "EventDispatcher.h"

// Sent when the amount of an item or a currency has changed.
inline constexpr Event<> owned_changed{"owned_changed"};

// What the player owns. DepotManager sets these functions, because widgets/ doesn't use the features.
namespace Owned {

inline int64_t (*count)(int itemId) = nullptr;  // see DepotManager::getItemOrResCount()
inline int64_t (*uid)(int itemId) = nullptr;    // the item's first entry in the bag; 0 for none
inline void (*exchangeGold)() = nullptr;        // opens the exchange of diamonds for gold, or says when it opens

}  // namespace Owned
