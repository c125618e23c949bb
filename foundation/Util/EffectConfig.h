#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// Settings of an effect in addition to its animation.
struct EffectConfig : Table<EffectConfig, std::string> {
    struct Point {
        float x = 0, y = 0;
        FIELDS(x, y);
    };
    std::string id;
    std::string name;  // of the animation; empty: the same as the id
    Point offset;      // from the place where the effect is shown
    Point anchorpoint{0.5f, 0.5f};
    float scale = 1;
    int Hierarchy = 1;    // drawing order; below 0: behind the troop
    bool isFlip = false;  // may be mirrored
    FIELDS(id, name, offset, anchorpoint, scale, Hierarchy, isFlip);
};
