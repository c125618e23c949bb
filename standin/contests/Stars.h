#pragma once

#include "battle/Fight.h"

// Nobody raises the stars of the computer's heroes. They have those that are usual at their level.
constexpr int starsAt(int level) { return level / 4; }

// For whoever looks at the army: it is worth as much with them as without.
inline FightSide withStars(FightSide side) {
    for (FightHero& hero : side.heroes) {
        hero.values = hero.worth();
        hero.star = starsAt(hero.level);
    }
    return side;
}
