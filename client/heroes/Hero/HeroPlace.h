#pragma once

#include "Fields.h"
#include "Hero/HeroManager.h"

// A position of a hero, for example a slot or a skill. Dialogs store the position instead of its content, because the
// content can change while they are open.
struct HeroPlace {
    int heroId = 0;
    int pos = 1;
    FIELDS(heroId, pos);

    const Hero* getHero() const { return HeroManager::instance().getHero(heroId); }  // null if heroId is 0
};
