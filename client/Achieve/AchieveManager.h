/*
 * Gives the mission types their explicit numbers, which have gaps, and declares the shared manager
 * whose request takes such a type.
 */
#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

enum class AchieveType {
    kMainLine = 1,
    kGongXun = 7,   // merit
    kWeiWang = 10,  // prestige
    kZhengJi = 12,  // political record
    kGrowGift = 18
};

// The missions.
class AchieveManager : public Listener, public Singleton<AchieveManager> {
public:
    AchieveManager();
    void onGetAchieveInfoRequest(AchieveType type);
};
