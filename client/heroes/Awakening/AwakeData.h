#pragma once

#include <map>

#include "Util/FindIn.h"

namespace AwakdValue {
inline constexpr int ParagraphLimit = 3;  // stages
}

// How far a hero has awakened.
struct AwakeData {
    struct Star {
        int level = 0, lucky = 0;
        friend bool operator==(const Star&, const Star&) = default;
    };
    std::map<int, Star> stars;  // by star position
    int level = 1;              // the stage that he works at; those below it are awakened
    bool awake = false;         // the last one is, too

    int getStarLevel(int starId) const { return valueIn(stars, starId).level; }
    int getAwakeLevel() const { return awake ? level : level - 1; }  // how many stages are awakened
    bool isAwakened(int stage) const { return stage <= getAwakeLevel(); }
};
