#pragma once

#include <string>

#include "Metadatas/TableRows.h"

// Settings of effects in battles.
struct EffectConfig : Table<EffectConfig, std::string> {
    struct Point {
        float x = 0, y = 0;
        FIELDS(x, y);
    };
    std::string id;
    std::string name;               // of the file in data/figures; empty: the same as the id
    Point offset;                   // from the usual place of the effect; looping effects of troops ignore it
    Point anchorpoint{0.5f, 0.5f};  // not used
    float scale = 1;
    int Hierarchy = 1;    // drawing order; below 0: behind the troop
    bool isFlip = false;  // not used
    FIELDS(id, name, offset, anchorpoint, scale, Hierarchy, isFlip);
};
