/*
 * Decides whether a row's reward can be taken, based on the row's conditions, the numbers of its
 * queue and whether the activity is running. updateState() stores the result of isReached();
 * isOpening() and requestPickUp() read only this stored state, so updateState() must run again
 * after a number changes.
 */
#include "Activity/ActivityBaseModel.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityQueueBaseModel.h"
#include "Bag/DepotManager.h"
#include "Scene.h"
#include "Serialize.h"

ActivityBaseModel::ActivityBaseModel(ActivityQueueBaseModel& queue, const ActivityRow& config)
    : m_queue(queue), m_config(config) {}

bool ActivityBaseModel::isOpening() const { return m_state == ActObjectState::kNormal && m_queue.isUpdating(); }

void ActivityBaseModel::updateState() {
    if (isLocked() || m_state == ActObjectState::kNormal)
        m_state = isReached() ? ActObjectState::kNormal : ActObjectState::kLocked;
}

void ActivityBaseModel::finish() {
    // Makes isFinish() true, while index 0 records that the player has none of the places.
    m_rewardNumber = m_config.people;
    m_rewardIndex = 0;
    updateState();
}

bool ActivityBaseModel::isReached() const {
    // Positions count from 1, and a kNumber or kAtMost condition uses its position as the index of
    // the queue's number. The order in getCondition() therefore matters: the second condition is
    // compared with number 2.
    int position = 0;
    return std::ranges::all_of(getCondition(), [&](const auto& each) { return isNotLockedBy(each, ++position); });
}

bool ActivityBaseModel::isNotLockedBy(const ActCondition& condition, int position) const {
    const auto [kind, value, key] = condition;
    const auto numberOf = [this](int index) { return m_queue.getCurNum(index); };
    switch (kind) {
        case ActCondition::kOwn: return getCurNum() >= value;
        case ActCondition::kNumber: return numberOf(position).value_or(0) >= value;
        // A missing number is never equal here, not even to 0. In kEntry, a missing number counts
        // as 0.
        case ActCondition::kExactly: return numberOf(0) == value;
        case ActCondition::kEntry:
            return key > 0 ? numberOf(key).value_or(0) == value : numberOf(0).value_or(0) >= value;
        case ActCondition::kItems: return DepotManager::instance().getItemOrResCount(key) >= value;
        case ActCondition::kDay: return m_queue.getActivityCreateDays() >= value;
        case ActCondition::kAtMost: return numberOf(position) && *numberOf(position) <= value;
        default: return false;
    }
}

std::pair<int64_t, int64_t> ActivityBaseModel::firstGoal() const {
    const auto conditions = getCondition();
    if (conditions.empty()) return {};
    const ActCondition& first = conditions.front();
    const int64_t number = first.kind == ActCondition::kOwn ? getCurNum() : m_queue.getCurNum(1).value_or(0);
    // Progress is capped at the goal: 18 of 15 is shown as 15.
    return {std::min(number, first.value), first.value};
}

std::string ActivityBaseModel::getLimitNum() const {
    return Serialize::format(m_queue.getLimitText(), firstGoal().second);
}
std::string ActivityBaseModel::getCurDescNum() const { return std::to_string(firstGoal().first); }

bool ActivityBaseModel::requestPickUp() {
    if (!isOpening()) {
        g_scene->showTipByKey(m_queue.isUpdating() ? "Activity_notReached" : "activity_FestivalPanel_3");
        return false;
    }
    ActivityManager::instance().onPickupActRewardRequest(m_queue.getType(), m_queue.getId(), getId());
    return true;
}
