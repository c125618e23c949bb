#pragma once

#include "Hero/HeroManager.h"

// The player's heroes who aren't deputies, the strongest first. Use this order for lists of fighters and for automatic
// line-ups. For a collection of heroes, use HeroManager::getAllHeroGotWithSort().
std::vector<Hero*> getFighters(const HeroManager::Selector& selector = nullptr, size_t max = SIZE_MAX);
// Types of the heroes that getFighters() returns.
std::vector<int> getFighterIds(const HeroManager::Selector& selector = nullptr);
