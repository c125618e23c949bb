#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The lord's nobility titles.
class NobilityManager : public Listener, public Singleton<NobilityManager> {
public:
    NobilityManager();
    void onAllRequest();
};
