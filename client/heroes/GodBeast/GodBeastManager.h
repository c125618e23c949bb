#pragma once

#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"

// The mythical beasts.
class GodBeastManager : public Singleton<GodBeastManager> {
public:
    bool isGotHero(int /*beastId*/) const { return false; }
    // What the deployed beasts give to every hero.
    AttributeMap getCurentAtrr() const { return {}; }
};
