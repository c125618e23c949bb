/*
 * Reports the tutorial's progress, which is entry 0, unit 0.
 */
#pragma once

#include "Base/Singleton.h"

// The tutorial.
class GuideManager : public Singleton<GuideManager> {
public:
    struct Progress {
        int entry = 0, unit = 0;
    };
    Progress getProgress() const { return {}; }
};
