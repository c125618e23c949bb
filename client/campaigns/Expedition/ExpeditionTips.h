#pragma once

#include <cstdint>

#include "RewardItem.h"

// Show tips about rewards and about the soldiers of a hero. These tips are slower than usual and appear one after
// another. Until the last one has appeared, no other tips are shown.
void showRewardInExp(const RewardList& rewards);
void showHeroInfoInExp(int heroId, int64_t deltaHp);
