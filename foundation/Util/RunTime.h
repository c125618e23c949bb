#pragma once

#include "platform/Clock.h"

// A stopwatch that starts when it is created.
class RunTime {
public:
    void reset() { m_start = Clock::steady(); }
    // Always false if the limit is negative.
    bool isTimeOut(double milliseconds) const {
        return milliseconds >= 0 && (Clock::steady() - m_start) * 1000 > milliseconds;
    }
    double getMilliseconds() const { return (Clock::steady() - m_start) * 1000; }

private:
    double m_start = Clock::steady();
};
