#pragma once

#include "Hero/HeroManager.h"

// The player's heroes who can fight, the strongest first. Every list of fighters, and every line-up that is made for
// the player, goes by this order; a collection goes by HeroManager::getAllHeroGotWithSort(). Deputies are out of play.
std::vector<Hero*> getFighters(const HeroManager::Selector& selector = nullptr, size_t max = SIZE_MAX);
std::vector<int> getFighterIds(const HeroManager::Selector& selector = nullptr);  // the same as types
