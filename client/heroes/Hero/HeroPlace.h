#pragma once

#include "Fields.h"
#include "Hero/HeroManager.h"

// A hero and the number of one of his slots or skills. Dialogs get these numbers and look up the current item or
// skill.
struct HeroPlace {
    int heroId = 0;
    int pos = 1;
    FIELDS(heroId, pos);

    // Null if there is no such hero type.
    const Hero* getHero() const { return HeroManager::instance().getHero(heroId); }
};
