#pragma once

#include <cstdint>
#include <functional>

#include "platform/Node.h"

// Lets the player choose a count, with buttons for -10, -1, +1, +10 and the maximum. The buttons for -1 and +1 repeat
// while they are pressed. In layouts: <CountSelector name="selector"/>. With tens="0" there are no buttons for -10 and
// +10.
class CountSelector : public Node {
public:
    explicit CountSelector(bool hasTens = true) : m_hasTens(hasTens) {}
    void init() override;
    // Starts with 1, and calls `onChange` immediately with this value. The player can choose up to `limit`.
    void start(int64_t limit, std::function<void(int64_t)> onChange = nullptr);
    int64_t getCount() const { return m_count; }
    void setGreyEnabled(bool enabled);  // makes buttons grey that can't change the count
    // `refuse` is called if the player taps +10 and the limit doesn't allow it.
    void setRefusal(std::function<void()> refuse) { m_refuse = std::move(refuse); }

private:
    void repeatWhileHeld(const char* name, int step);
    void setCount(int64_t count);
    void refresh();

    bool m_hasTens, m_greys = false;
    int64_t m_limit = 1, m_count = 0;
    std::function<void(int64_t)> m_onChange;
    std::function<void()> m_refuse;
    int m_repeats = 0;  // repetitions of the pressed button
};
