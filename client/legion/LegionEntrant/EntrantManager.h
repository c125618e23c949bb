#pragma once

#include "Base/Singleton.h"

// Signing up for the wars of legions.
class EntrantManager : public Singleton<EntrantManager> {
public:
    bool isJoinKingWar() const { return false; }
};
