#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The army arrays.
class ArmyTacticalManager : public Listener, public Singleton<ArmyTacticalManager> {
public:
    ArmyTacticalManager();
    void onArmyTactInfoRequest();
};
