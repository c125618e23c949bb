/*
 * Requests the drum's data after the initial data, from a configured lord level on.
 */
#pragma once

#include <string>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The war drum.
class DrumManager : public Listener, public Singleton<DrumManager> {
public:
    DrumManager();
    static bool checkOpen();
    static std::string getOpenTips();
    void onGetDrumRequest();
};
