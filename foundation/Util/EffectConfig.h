#pragma once

#include <string>

#include "Metadatas/Table.h"

// What the game knows of an effect beside its animation.
struct EffectConfig : Table<EffectConfig, std::string> {
    std::string id;
    bool isFlip = false;  // may be mirrored
    static constexpr const char* kName = "EffectConfig";
    static void bind(Columns<EffectConfig>& c) { c("id", &EffectConfig::id)("isFlip", &EffectConfig::isFlip); }
};
