/*
 * Derives the state of a queue from its end time and its conditions and reports the changes. A new
 * period and the tick at the end of the period both lead to updateState(), which sends the start
 * or end event. Build queues add a link to the building, which knows the time of its own upgrade.
 */
#include "Buildings/TerrQueue.h"

#include <algorithm>

#include "Buildings/TerrBuild.h"
#include "Player/SecondsUntil.h"
#include "Util/Number.h"

int64_t TerrQueue::getLeftTime() const { return secondsUntil(m_upEndTime); }

void TerrQueue::setPeriod(int64_t startTime, int64_t endTime) {
    m_upStartTime = Number::toAmount(startTime);
    m_upEndTime = Number::toAmount(endTime);
    updateState();
    notifyObservers(&TerrQueueObserver::onQueueInfoChanged, m_index);
}

void TerrQueue::updateState() {
    const TerrObjectState oldState = m_state;
    // The state has to be set first, because the observers read it.
    m_state = getLeftTime() > 0 ? TerrObjectState::kUpdating
              : needBuy()       ? stateByConditions()
                                : TerrObjectState::kNormal;
    if (isUpdating())
        startUpdate();
    else
        endUpdate();
    updateObjects(oldState);
}

TerrObjectState TerrQueue::stateByConditions() const {
    const auto conditions = getConditions();
    if (conditions.empty()) return defalutState();
    const bool isMet = std::ranges::all_of(conditions, [this](const auto& c) { return isNotLockedBy(c); });
    return isMet ? TerrObjectState::kNormal : TerrObjectState::kLocked;
}

void TerrQueue::startUpdate() {
    // updateState() can run often during one period, but the start is reported once.
    if (std::exchange(m_upIsUpdating, true)) return;
    notifyObservers(&TerrQueueObserver::onQueueUpdateStart, m_index);
}

void TerrQueue::endUpdate() {
    if (!std::exchange(m_upIsUpdating, false)) return;
    // A period cleared with an end time of 0 ends silently; only one that had a real end is
    // reported as finished.
    if (m_upEndTime > 0) notifyObservers(&TerrQueueObserver::onQueueUpdateEnd, m_index);
}

void TerrQueue::everySecond() {
    if (!m_upIsUpdating) return;
    const int64_t left = getLeftTime();
    notifyObservers(&TerrQueueObserver::updateQueueTime, left, m_index);
    // This clears m_upIsUpdating, so later ticks return at once.
    if (left == 0) updateState();
}

// ---------------------------------------------------------------- build queues

void TerrBuildQueue::setBuild(TerrBuild* build) {
    // The old building is detached only if it still points to this queue; if it has moved to
    // another, that link must stay. The link from the new building to this queue isn't set here.
    if (m_build && m_build != build && m_build->getQueue() == this) m_build->setQueue(nullptr);
    m_build = build;
}

TerrBuild* TerrBuildQueue::getUpgradingBuild() const { return m_build && m_build->isUpgrading() ? m_build : nullptr; }

int64_t TerrBuildQueue::getBuildLeftTime() const { return m_build ? m_build->getLeftTime() : 0; }

int TerrBuildQueue::getBuyCost(int days) const {
    const auto config = getConfig();
    // A missing row and any other number of days give 0, so 0 doesn't mean a free queue.
    return !config ? 0 : days == 1 ? config->one_day : days == 7 ? config->seven_day : 0;
}

std::vector<TerrCondition> TerrBuildQueue::getConditions() const {
    const auto config = getConfig();
    // Without a row, the list is empty and stateByConditions() falls back to defalutState().
    return config ? config->upcondition : std::vector<TerrCondition>();
}
