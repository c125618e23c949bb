#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

enum class FunctionOpenId {
    kNobility = 1
};

// When features open, and the notices of it.
class FunctionNoticeManager : public Listener, public Singleton<FunctionNoticeManager> {
public:
    bool checkOpen(FunctionOpenId id) const;
};
