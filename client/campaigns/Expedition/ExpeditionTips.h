#pragma once

#include <cstdint>

#include "RewardItem.h"

// What the expedition brought flies out slower than elsewhere, one after another. While some of it is still to start,
// nothing else is told.
void showRewardInExp(const RewardList& rewards);
void showHeroInfoInExp(int heroId, int64_t deltaHp);
