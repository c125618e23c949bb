#pragma once

#include <algorithm>
#include <cmath>

#include "platform/Clock.h"

// What the player may do again only after so many seconds.
class Pause {
public:
    explicit Pause(double seconds) : m_seconds(seconds) {}
    void begin() { m_end = Clock::steady() + m_seconds; }
    int getLeft() const { return static_cast<int>(std::ceil(std::max(m_end - Clock::steady(), 0.0))); }

private:
    double m_seconds, m_end = 0;
};
