/*
 * Decides by the player's level whether the army arrays are open, and requests them after the
 * initial data has been loaded.
 */
#pragma once

#include <string>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The army arrays.
class ArmyTacticalManager : public Listener, public Singleton<ArmyTacticalManager> {
public:
    ArmyTacticalManager();
    static bool checkOpen();
    static std::string getOpenTips();
    void onArmyTactInfoRequest();
};
