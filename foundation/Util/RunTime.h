#pragma once

#include "platform/Clock.h"

// A stopwatch, started when it is made.
class RunTime {
public:
    void reset() { m_start = Clock::steady(); }
    // Never true for a negative limit.
    bool isTimeOut(double milliseconds) const {
        return milliseconds >= 0 && (Clock::steady() - m_start) * 1000 > milliseconds;
    }
    double getMilliseconds() const { return (Clock::steady() - m_start) * 1000; }

private:
    double m_start = Clock::steady();
};
