#pragma once

#include <functional>

#include "RewardItem.h"

// Calls `buy`, which requests goods from a shop. If the price is in diamonds, asks the player first. `isOffered` is
// called when he confirms, and returns false if the shop no longer makes this offer.
void buyGoods(int itemId, const RewardItem& price, std::function<void()> buy,
              std::function<bool()> isOffered = nullptr);
