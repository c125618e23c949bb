#pragma once

#include "Fields.h"
#include "Hero/HeroManager.h"

// One of several places of a hero: a position, a slot, a skill. Dialogs keep this and ask again, for what stands there
// may be something else by then.
struct HeroPlace {
    int heroId = 0;
    int pos = 1;
    FIELDS(heroId, pos);

    const Hero* getHero() const { return HeroManager::instance().getHero(heroId); }  // null for nobody
};
