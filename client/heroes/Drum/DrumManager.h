#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The war drum.
class DrumManager : public Listener, public Singleton<DrumManager> {
public:
    DrumManager();
    void onGetDrumRequest();
};
