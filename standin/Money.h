#pragma once

#include <initializer_list>
#include <utility>

#include "Player/PlayerAttr.h"
#include "Server.h"

// What rules do with the lord's purse.

inline constexpr int kDiamondLack = 3, kGoldLack = 4;

// Tells the client some new values.
void pushAttrs(Peer& peer, std::initializer_list<std::pair<PlayerAttr, int64_t>> attrs);
// False when the lord can't pay. The client is told with the rule's own reply or pushAttrs().
bool pay(Peer& peer, int64_t diamonds);
