/*
 * Requests the country arrays when the initial data is complete or when asked.
 */
#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The country arrays.
class ArrayManager : public Listener, public Singleton<ArrayManager> {
public:
    ArrayManager();
    void onGetArrayInfoRequest();
};
