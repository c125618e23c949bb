#pragma once

#include <cstdint>

#include "RewardItem.h"

// Show tips about rewards and about the soldiers of a hero, one after another. Until the last one has appeared, further
// calls do nothing, and other rewards and pop-ups wait.
void showRewardInExp(const RewardList& rewards);
void showHeroInfoInExp(int heroId, int64_t deltaHp);
