/*
 * Remembers the place, time and careful button of the last click, and what has happened since, so
 * that counts() can choose the waiting time. A second dialog without a click in between is treated
 * as a surprise.
 */
#include "platform/ClickGuard.h"

#include <algorithm>

#include "platform/Clock.h"

bool ClickGuard::counts(const Target& target, double time) const {
    constexpr float kSamePlace = 20;  // in design units
    const bool isSamePlace =
        m_since == Since::Surprise || (m_place && Vec::getDistance(*m_place, target.place) <= kSamePlace);
    const bool isCareful = !target.button.empty();
    if (time < m_opened + (isSamePlace || isCareful ? kPause : 0)) return false;
    if (!isSamePlace) return true;
    if (isCareful && target.button != m_button) return time >= m_time + kNewButton;
    if (isCareful && m_since != Since::Nothing) return time >= m_time + kKnownButton;
    return target.countsEachClick || time >= m_time + kPause;
}

void ClickGuard::onClick(const Target& target) {
    onClickDuringRequest(target.place);
    m_since = target.button.empty() ? Since::Click : Since::Nothing;
    if (!target.button.empty()) m_button = target.button;
}

void ClickGuard::onClickDuringRequest(Vec place) {
    m_place = place;
    m_time = Clock::steady();
}

void ClickGuard::onDialogOpen(const std::string& path, float delay) {
    // The later moment wins, so a dialog with a shorter delay can't end the wait early.
    m_opened = std::max(m_opened, Clock::steady() + delay);
    // The dot keeps "Shop" from matching "Shop2.Buy".
    if (m_button.starts_with(path + ".")) m_button.clear();  // the next question has the same buttons
    if (m_since >= Since::Dialog) return surprise();
    m_since = Since::Dialog;
}

bool ClickGuard::isDialogOpening() const { return Clock::steady() < m_opened + kPause; }

void ClickGuard::surprise() {
    m_since = Since::Surprise;
    m_time = Clock::steady();
}

void ClickGuard::renewButtons() {
    m_button.clear();
    // This relies on the order of the enumerators: a surprise remains one.
    m_since = std::max(m_since, Since::Dialog);
}
