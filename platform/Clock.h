#pragma once

#include <cstdint>

// The device's clock. Tests hold it still and move it by hand.
namespace Clock {
int64_t now();                    // milliseconds since 1970-01-01 00:00 UTC
double steady();                  // seconds, never set back
void hold(int64_t milliseconds);  // from now on the clock moves only by advance()
void advance(double seconds);
void release();
bool isHeld();
}  // namespace Clock

// No time passes by itself while this lives.
class HeldClock {
public:
    HeldClock() { Clock::hold(Clock::now()); }
    ~HeldClock() {
        if (!m_wasHeld) Clock::release();
    }

private:
    const bool m_wasHeld = Clock::isHeld();
};
