#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

enum class JiCeType;

// The lord's nobility titles.
class NobilityManager : public Listener, public Singleton<NobilityManager> {
public:
    NobilityManager();
    void onAllRequest();
    bool checkPlanUnlock(JiCeType plan) const;  // whether the lord's title lets him study it

private:
    int m_title = 0;
};
