/*
 * Keeps a count from 1 up to a limit and lets the buttons of a layout change it. Taps, held
 * buttons and outside callers all go through setCount, which updates the label, the greying and
 * the listener only if the count really changes.
 */
#include "Bag/CountSelector.h"

#include <algorithm>

#include "platform/Label.h"

CountSelector::CountSelector(Node& layout, int64_t limit, std::function<void(int64_t)> onChange)
    : m_layout(layout), m_limit(limit), m_onChange(std::move(onChange)) {
    repeatWhileHeld("reduce", -1);
    repeatWhileHeld("add", 1);
    m_layout.need("max").onTap([this] { setCount(m_limit); });
    if (Node* less = m_layout.find("reduce10")) less->onTap([this] { setCount(m_count - 10); });
    if (Node* more = m_layout.find("add10")) more->onTap([this] { setCount(m_count + 10); });
    // The count starts at 0, so this is a change: it fills the label and calls onChange before the
    // constructor returns.
    setCount(1);
}

void CountSelector::repeatWhileHeld(const char* name, int step) {
    constexpr float kEvery = 0.25f;
    constexpr const char* kTimer = "CountSelector";
    Node& button = m_layout.need(name);
    const auto end = [&button](const Touch&) { button.removeTimer(kTimer); };
    // The callbacks hold `this`, so the selector must live as long as its buttons can be touched.
    button.setTouch({.onEnded =
                         [this, step, end](const Touch& touch) {
                             end(touch);
                             // A release counts only if the timer has not stepped yet: letting go
                             // after 0.1 s makes one step here, while after 0.6 s the timer has
                             // already made two.
                             if (m_repeats == 0) setCount(m_count + step);
                         },
                     .onBegan =
                         [this, step, &button](const Touch&) {
                             m_repeats = 0;
                             button.setTimer(
                                 kEvery,
                                 [this, step] {
                                     ++m_repeats;
                                     setCount(m_count + step);
                                 },
                                 kTimer, Timer::kForever);
                             return true;
                         },
                     .onCancelled = end});
}

void CountSelector::setCount(int64_t count) {
    // The lower bound is applied last, so a limit of 0 still gives 1. With a limit of 25, adding
    // 10 to 20 gives 25.
    count = std::max<int64_t>(1, std::min(count, m_limit));
    if (std::exchange(m_count, count) == count) return;
    m_layout.need<Label>("selectNum").setString(std::to_string(count));
    refresh();
    if (m_onChange) m_onChange(count);
}

void CountSelector::setGreyEnabled(bool enabled) {
    m_greys = enabled;
    refresh();
}

void CountSelector::refresh() {
    // With a limit of 1, all five buttons are at their end at once.
    for (const auto& [name, isAtEnd] :
         {std::pair("reduce", m_count <= 1), std::pair("reduce10", m_count <= 1), std::pair("add", m_count >= m_limit),
          std::pair("add10", m_count >= m_limit), std::pair("max", m_count >= m_limit)}) {
        if (Node* button = m_layout.find(name)) button->setGray(m_greys && isAtEnd);
    }
}

// Only the nodes disappear; the count stays and can still be read.
void CountSelector::hide() {
    for (const char* name : {"reduce", "reduce10", "add", "add10", "max", "selectNum", "selectBg"}) {
        if (Node* node = m_layout.find(name)) node->setVisible(false);
    }
}
