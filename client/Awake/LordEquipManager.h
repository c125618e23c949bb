#pragma once

#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"

// The lord's own equipment.
class LordEquipManager : public Singleton<LordEquipManager> {
public:
    // What it gives to every hero.
    AttributeMap getLordAttr() const { return {}; }
};
