#pragma once

#include <cstdint>

// The clock of the device. Tests, roads and the development server can stop it and advance it by hand.
namespace Clock {
int64_t now();                      // milliseconds since 1970-01-01 00:00 UTC
double steady();                    // seconds since an unknown point in time, for measuring durations
void freeze(int64_t milliseconds);  // stops the clock at this time, until unfreeze()
void advance(double seconds);
void unfreeze();
bool isFrozen();
}  // namespace Clock

// Stops the clock during the lifetime of this object.
class FrozenClock {
public:
    FrozenClock() { Clock::freeze(Clock::now()); }
    ~FrozenClock() {
        if (!m_wasHeld) Clock::unfreeze();
    }

private:
    const bool m_wasHeld = Clock::isFrozen();
};
