#pragma once

#include "battle/Fight.h"

// The stars of a computer-controlled lord's hero, by the hero's level.
constexpr int starsAt(int level) { return level / 4; }

// Adds the stars that the client shows. The fight power of the heroes stays the same.
inline FightSide withStars(FightSide side) {
    for (FightHero& hero : side.heroes) {
        hero.values = hero.worth();
        hero.star = starsAt(hero.level);
    }
    return side;
}
