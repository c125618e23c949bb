#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The arena with one line-up.
class ArenaManager : public Listener, public Singleton<ArenaManager> {
public:
    ArenaManager();
    void onGetFristRankRoleRequest();
    int getRankIndex() const { return 0; }  // the player's place; 0: none yet
};
