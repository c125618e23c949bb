#pragma once

#include <optional>
#include <string>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

enum class FunctionOpenId {
    kNobility = 1
};

// When features open, and the notices of it.
class FunctionNoticeManager : public Listener, public Singleton<FunctionNoticeManager> {
public:
    bool checkOpen(FunctionOpenId id) const;

    struct Notice {
        int id = 0;
        std::string icon, name, openTips;
    };
    // The next feature that the lord's level will open.
    std::optional<Notice> getFunctionNoticeForHomeUI() const { return std::nullopt; }
};
