#pragma once

#include "Hero/HeroError.h"
#include "Refinement/RefineWorth.h"

class Hero;

// What the player can do for the refinement of a hero now. Positions count from 1.
namespace RefineUtil {

HeroCheck isCanWear(const Hero& hero, int pos);
RefineWorth::Merge getMerge(int itemId);     // costs of making the item from what the player has
bool isCanMerge(const Hero& hero, int pos);  // true if the player can make an item for this position
// Succeeds if the hero can wear an item in any position. Otherwise returns the error of the first position that isn't
// full.
HeroCheck isCanWear(const Hero& hero);
// True if the hero can reach the next level, or wear an item that the player has or can make.
bool isRedDot(const Hero& hero);

int getCurrentItem(const Hero& hero, int pos);  // item id; 0 after the last level
int getWearLv(int itemId);
// Returns the refinement level for the first, second ... skill. `index` counts from 1.
int getUnlockLv(const Hero& hero, int index);

}  // namespace RefineUtil
