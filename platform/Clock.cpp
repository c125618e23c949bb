/*
 * Returns system time from now() and monotonic time from steady(); while held, both read one
 * stored value, moved by freeze() and advance().
 */
#include "platform/Clock.h"

#include <chrono>

namespace {
bool g_held = false;
double g_heldSeconds = 0;

template <class C>
double secondsOf() {
    return std::chrono::duration<double>(C::now().time_since_epoch()).count();
}
}  // namespace

int64_t Clock::now() {
    // Adding 0.5 rounds to whole milliseconds: 1.0016 s gives 1002.
    return static_cast<int64_t>((g_held ? g_heldSeconds : secondsOf<std::chrono::system_clock>()) * 1000 + 0.5);
}
double Clock::steady() { return g_held ? g_heldSeconds : secondsOf<std::chrono::steady_clock>(); }
void Clock::freeze(int64_t milliseconds) {
    g_held = true;
    g_heldSeconds = static_cast<double>(milliseconds) / 1000;
}
void Clock::advance(double seconds) { g_heldSeconds += seconds; }
void Clock::unfreeze() { g_held = false; }
bool Clock::isFrozen() { return g_held; }
