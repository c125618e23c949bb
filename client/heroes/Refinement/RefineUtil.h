#pragma once

#include "Hero/HeroError.h"
#include "Refinement/RefineWorth.h"

class Hero;

// What a hero can do about his refinement now. Positions count from 1.
namespace RefineUtil {

HeroCheck isCanWear(const Hero& hero, int pos);
RefineWorth::Merge getMerge(int itemId);     // of what the player has
bool isCanMerge(const Hero& hero, int pos);  // an item for this position
HeroCheck isCanWear(const Hero& hero);       // anything at all; if not: why, for the first position that isn't full
bool isRedDot(const Hero& hero);             // he can rise, or wear something that is there or can be made

int getCurrentItem(const Hero& hero, int pos);  // 0 beyond the last level
int getWearLv(int itemId);
// From which level of refinement on he has his first, second ... skill.
int getUnlockLv(const Hero& hero, int index);

}  // namespace RefineUtil
