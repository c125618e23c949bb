#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The arena with one line-up.
class ArenaManager : public Listener, public Singleton<ArenaManager> {
public:
    ArenaManager();
    void onGetFristRankRoleRequest();
};
