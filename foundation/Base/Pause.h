#pragma once

#include <algorithm>
#include <cmath>

#include "platform/Clock.h"

// The time that must pass before the player can repeat an action.
class Pause {
public:
    explicit Pause(double seconds) : m_seconds(seconds) {}
    // Starts the waiting time. Call begin() when the player has done the action.
    void begin() { m_end = Clock::steady() + m_seconds; }
    // Returns the remaining seconds; 0 if the action is possible again.
    int getLeft() const { return static_cast<int>(std::ceil(std::max(m_end - Clock::steady(), 0.0))); }

private:
    double m_seconds, m_end = 0;
};
