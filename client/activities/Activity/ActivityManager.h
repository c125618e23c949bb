#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The timed activities.
class ActivityManager : public Listener, public Singleton<ActivityManager> {
public:
    ActivityManager();
    void onGetPhoneCardRequest(int operate);  // 0 looks, 1 takes
};
