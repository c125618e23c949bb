#pragma once

#include <cstdint>
#include <functional>

#include "platform/Node.h"

// Chooses how many: buttons for one or ten fewer or more and for the most. Those for one go on while they are held.
// Layouts hold it as <CountSelector name="selector"/>, with tens="0" without the steps of ten.
class CountSelector : public Node {
public:
    explicit CountSelector(bool hasTens = true) : m_hasTens(hasTens) {}
    void init() override;
    // From 1 to the limit; the handler hears the 1 as well.
    void start(int64_t limit, std::function<void(int64_t)> onChange = nullptr);
    int64_t getCount() const { return m_count; }
    void setGreyEnabled(bool enabled);  // of buttons that lead no further
    // Says why there can't be ten more.
    void setRefusal(std::function<void()> refuse) { m_refuse = std::move(refuse); }

private:
    void repeatWhileHeld(const char* name, int step);
    void setCount(int64_t count);
    void refresh();

    bool m_hasTens, m_greys = false;
    int64_t m_limit = 1, m_count = 0;
    std::function<void(int64_t)> m_onChange;
    std::function<void()> m_refuse;
    int m_repeats = 0;  // of the button that is held
};
