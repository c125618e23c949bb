#include "platform/ClickGuard.h"

#include <algorithm>
#include <utility>

#include "platform/Clock.h"

bool ClickGuard::counts(const Target& target, double time) const {
    constexpr float kSamePlace = 20;  // in design units
    const bool isSamePlace = m_isSurprise || (m_place && Vec::getDistance(*m_place, target.place) <= kSamePlace);
    const bool isCareful = !target.button.empty(), isNew = isCareful && target.button != m_button;
    if (time < m_opened + (isSamePlace || isCareful ? kPause : 0)) return false;
    if (!isSamePlace || (target.countsEachClick && !isNew)) return true;
    return time >= m_time + (isNew ? kNewButton : kPause);
}

void ClickGuard::onClick(const Target& target) {
    onClickDuringRequest(target.place);
    if (!target.button.empty()) m_button = target.button;
    m_hasOpened = m_isSurprise = false;
}

void ClickGuard::onClickDuringRequest(Vec place) {
    m_place = place;
    m_time = Clock::steady();
}

void ClickGuard::onDialogOpen(const std::string& path, float delay) {
    m_opened = std::max(m_opened, Clock::steady() + delay);
    if (m_button.starts_with(path + ".")) m_button.clear();  // the next question has the same buttons
    if (std::exchange(m_hasOpened, true)) surprise();
}

bool ClickGuard::isDialogOpening() const { return Clock::steady() < m_opened + kPause; }

void ClickGuard::surprise() {
    m_isSurprise = true;
    m_time = Clock::steady();
}

void ClickGuard::renewButtons() {
    m_button.clear();
    m_hasOpened = true;
}
