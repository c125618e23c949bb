#pragma once

#include "Hero/HeroError.h"
#include "shared/heroes/RefineWorth.h"

class Hero;

// Functions for the refinement (精进) of the player's heroes. Positions count from 1.
namespace RefineUtil {

HeroCheck isCanWear(const Hero& hero, int pos);
RefineWorth::Merge getMerge(int itemId);     // costs of making the item from what the player has
bool isCanMerge(const Hero& hero, int pos);  // true if the player can make an item for this position
// Succeeds if the hero can wear an item in any position. Otherwise, the error says why he can't.
HeroCheck isCanWear(const Hero& hero);
// True if the hero can reach the next level, or wear an item that the player has or can make.
bool isRedDot(const Hero& hero);

int getCurrentItem(const Hero& hero, int pos);  // item id for this position at the hero's refinement level
int getWearLv(int itemId);
// Returns the refinement level that opens a skill. `index` is the number of the skill, from 1.
int getUnlockLv(const Hero& hero, int index);

}  // namespace RefineUtil
