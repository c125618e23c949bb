#pragma once

#include <functional>
#include <string>

#include "platform/Node.h"

// Chooses how many, by the buttons of a layout: `reduce`, `add`, `max` and, where there are any, `reduce10` and
// `add10`; the label `selectNum` shows it. Held down, the first two go on.
class CountSelector {
public:
    CountSelector(Node& layout, int64_t limit, std::function<void(int64_t)> onChange = nullptr);
    int64_t getCount() const { return m_count; }
    void setCount(int64_t count);  // from 1 to the limit
    void setGreyEnabled(bool enabled);
    void hide();

private:
    void repeatWhileHeld(const char* name, int step);
    void refresh();

    Node& m_layout;
    int64_t m_limit, m_count = 0;
    std::function<void(int64_t)> m_onChange;
    bool m_greys = false;
    int m_repeats = 0;  // of the button that is held
};
