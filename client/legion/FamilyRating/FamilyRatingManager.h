/*
 * Lets one shared object react to events and request the grade's data.
 */
#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The legion's grade.
class FamilyRatingManager : public Listener, public Singleton<FamilyRatingManager> {
public:
    FamilyRatingManager();
    void onGetCastInfoRequest();
};
