#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// Once a server day: for what is refreshed when the day has begun, and for what the server needs a moment to prepare.
inline constexpr Event<> day_passed{"day_passed"};
inline constexpr Event<> day_passed_delay_31s{"day_passed_delay_31s"};
inline constexpr Event<> day_passed_delay_31s_next{"day_passed_delay_31s_next"};

class DayEvents : public Listener, public Singleton<DayEvents> {
public:
    DayEvents();
};
