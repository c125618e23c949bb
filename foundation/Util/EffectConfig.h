#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// What the game knows of an effect beside its animation.
struct EffectConfig : Table<EffectConfig, std::string> {
    struct Point {
        float x = 0, y = 0;
        FIELDS(x, y);
    };
    std::string id;
    std::string name;  // the animation that it plays; empty: that of its id
    Point offset;      // from the middle of what it belongs to
    Point anchorpoint{0.5f, 0.5f};
    float scale = 1;
    int Hierarchy = 1;    // its order among the others; below 0 behind the troop
    bool isFlip = false;  // may be mirrored
    FIELDS(id, name, offset, anchorpoint, scale, Hierarchy, isFlip);
};
