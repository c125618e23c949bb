#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The ranked match.
class MatchManager : public Listener, public Singleton<MatchManager> {
public:
    MatchManager();
    void onGetMatchInfoRequest();
};
