#pragma once

#include <cstdint>

// The device's clock. Tests hold it still and move it by hand.
namespace Clock {
int64_t now();                      // milliseconds since 1970-01-01 00:00 UTC
double steady();                    // seconds, never set back
void freeze(int64_t milliseconds);  // from now on the clock moves only by advance()
void advance(double seconds);
void unfreeze();
bool isFrozen();
}  // namespace Clock

// No time passes by itself while this lives.
class FrozenClock {
public:
    FrozenClock() { Clock::freeze(Clock::now()); }
    ~FrozenClock() {
        if (!m_wasHeld) Clock::unfreeze();
    }

private:
    const bool m_wasHeld = Clock::isFrozen();
};
