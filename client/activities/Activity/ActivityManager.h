#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The timed activities.
class ActivityManager : public Listener, public Singleton<ActivityManager> {
public:
    ActivityManager();
    bool isFirstPayFinish() const { return false; }  // the player has recharged once
    void onGetPhoneCardRequest(int operate);         // 0 looks, 1 takes
};
