/*
 * Lets the player pick a number between 1 and a limit with step buttons. All the buttons end in
 * setCount(), which clamps the value, updates the text and the grey buttons, and reports a real
 * change to the callback. init() loads the layout that holds the buttons, so it must run before
 * start().
 */
#include "Item/CountSelector.h"

#include <algorithm>

#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

namespace {
const Layout::NewElement countSelectorElement("CountSelector", [](LayoutElement& e) {
    return create<CountSelector>(e.flag("tens", true));
});
}  // namespace

void CountSelector::init() {
    Layout::loadInto(*this, "Common/NodeUI/CountSelector");
    repeatWhileHeld("reduce", -1);
    repeatWhileHeld("add", 1);
    need("reduce10").onTap([this] { setCount(m_count - 10); });
    // With a limit of 25 and a count of 20, a refusal function is called and the count stays 20.
    // Without one, the count becomes 25.
    need("add10").onTap([this] { m_refuse&& m_count + 10 > m_limit ? m_refuse() : setCount(m_count + 10); });
    need("max").onTap([this] { setCount(m_limit); });
    for (const char* name : {"reduce10", "add10"}) {
        need(name).setVisible(m_hasTens);
        need(name).countEachClick();
    }
}

void CountSelector::start(int64_t limit, std::function<void(int64_t)> onChange) {
    m_limit = limit;
    m_onChange = std::move(onChange);
    // 0 is never a valid count, so setCount(1) sees a change and calls `onChange` even if the
    // count was 1 before.
    m_count = 0;
    setCount(1);
}

void CountSelector::repeatWhileHeld(const char* name, int step) {
    constexpr float kEvery = 0.25f;
    constexpr const char* kTimer = "CountSelector";
    Node& button = need(name);
    const auto end = [&button](const Touch&) { button.removeTimer(kTimer); };
    button.setTouch({
        .onEnded =
            [this, step, end](const Touch& touch) {
                end(touch);
                // A release before the first tick counts as one step. After a longer press the
                // timer has already counted: 0.6 seconds give two steps, and the release adds
                // none.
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
        .onCancelled = end,
    });
}

void CountSelector::setCount(int64_t count) {
    // The lower bound is applied last, so the count is 1 even if the limit is 0.
    count = std::max<int64_t>(1, std::min(count, m_limit));
    // Stores the new count and compares the old one with it, so pressing on at a limit doesn't
    // call `onChange` again.
    if (std::exchange(m_count, count) == count) return;
    need<Label>("count").setString(std::to_string(count));
    refresh();
    if (m_onChange) m_onChange(count);
}

void CountSelector::setGreyEnabled(bool enabled) {
    m_greys = enabled;
    refresh();
}

void CountSelector::refresh() {
    for (const char* name : {"reduce", "reduce10"}) need(name).setGray(m_greys && m_count <= 1);
    for (const char* name : {"add", "add10", "max"}) need(name).setGray(m_greys && m_count >= m_limit);
}
