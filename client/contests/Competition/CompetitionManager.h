#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The tournament.
class CompetitionManager : public Listener, public Singleton<CompetitionManager> {
public:
    CompetitionManager();
    void onGetSelfInfoRequest();
    void showInvite() {}  // to sign up, once a run
};
