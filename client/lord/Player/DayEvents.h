#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// Sent two seconds after day_passed (EventDispatcher.h). GamePlayer's day counts, such as getRoleCreateDays(), then
// include the new day. At day_passed they may not include it yet.
inline constexpr Event<> day_counts_changed{"day_counts_changed"};
// Sent 31 seconds after day_passed, one after the other. Some managers then request the data of the new day.
inline constexpr Event<> day_passed_delay_31s{"day_passed_delay_31s"};
inline constexpr Event<> day_passed_delay_31s_next{"day_passed_delay_31s_next"};

class DayEvents : public Listener, public Singleton<DayEvents> {
public:
    DayEvents();
};
