#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The daily quests and the daily crusade.
class DailyAchieveManager : public Listener, public Singleton<DailyAchieveManager> {
public:
    DailyAchieveManager();
    void onGetDailyAchieveRequest();
    void onGetCrusadeInfoRequest();
};
