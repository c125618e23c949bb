#pragma once

#include <map>

#include "Util/FindIn.h"

namespace AwakdValue {
inline constexpr int ParagraphLimit = 3;  // number of stages
}

// The progress of a hero's awakening (觉醒).
struct AwakeData {
    struct Star {
        int level = 0, lucky = 0;
        friend bool operator==(const Star&, const Star&) = default;
    };
    std::map<int, Star> stars;  // by id of the star position
    int level = 1;              // the current stage; all lower stages are awakened
    bool awake = false;         // true if the last stage is awakened, too

    int getStarLevel(int starId) const { return valueIn(stars, starId).level; }
    int getAwakeLevel() const { return awake ? level : level - 1; }  // the number of awakened stages
    bool isAwakened(int stage) const { return stage <= getAwakeLevel(); }
};
