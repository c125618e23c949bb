/*
 * Supplies the rewards, conditions and texts of exchange, chest and ranking rows from their
 * config, and passes the player's requests on to ActivityManager. Exchanges count their completed
 * times in the row itself, while a chest with a single unlock number is measured against a count
 * that its queue keeps. A request changes neither count here.
 */
#include "Activity/ActivityRows.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityQueueBaseModel.h"
#include "Bag/DepotManager.h"
#include "Scene.h"
#include "Serialize.h"

// ---------------------------------------------------------------- exchanges

RewardList ActivityExchangeModel::getRewardList() const {
    const auto target = TargetConfig::find(m_config.exchange_id);
    return target ? rewardsOf(target->target) : RewardList();
}
RewardList ActivityExchangeModel::getNeedItemList() const {
    const auto target = TargetConfig::find(m_config.exchange_id);
    return target ? rewardsOf(target->need) : RewardList();
}

// The needs come from the virtual getNeedItemList(), so a subclass that overrides the list also
// changes the conditions. Five pieces of item 348 become {kItems, 5, 348}. If the target isn't
// found, the list is empty and so are the conditions.
std::vector<ActCondition> ActivityExchangeModel::getCondition() const {
    std::vector<ActCondition> needs;
    for (const RewardItem& item : getNeedItemList()) needs.push_back({ActCondition::kItems, item.count, item.id});
    return needs;
}

// With a limit of 3, one exchange gives "2/3". Four would give "0/3", because the remainder never
// falls below zero.
std::string ActivityExchangeModel::getWholeDescNum() const {
    return std::to_string(std::max(getTotalCompleteTimes() - m_times, 0)) + "/" + getLimitNum();
}

void ActivityExchangeModel::setCompleteTimes(int times) {
    m_times = times;
    // Reaching the limit exactly already completes the row, and a limit of 0 completes it at once.
    setState(times >= getTotalCompleteTimes() ? ActObjectState::kCompleted : ActObjectState::kLocked);
    updateState();
}

void ActivityExchangeModel::requestExchange() {
    // The state is recomputed first, so that the checks below don't judge by an earlier one.
    updateState();
    if (!isValid()) return void(g_scene->showTips(getDesc()));  // the description says how to open the exchange
    if (isLocked()) return g_scene->showTipByKey("activity_AssassinsPanel_1_c");
    // A completed exchange ends here without a message.
    if (!isOpening()) return;
    const ActivityQueueBaseModel& queue = getQueue();
    ActivityManager::instance().onExchangeRewardRequest(queue.getConfigOtherCmd(), queue.getId(), getId());
}

// ---------------------------------------------------------------- boxes

std::vector<ActCondition> ActBoxModel::getCondition() const {
    // {5} needs a count of 5, {1, 50} gives kOwn, and {0, 50} needs nothing, just like an empty
    // list.
    const std::vector<int>& lock = m_config.ulock;
    if (lock.empty() || (hasKind() && lock[0] < 1)) return {};
    // A chest that is unlocked with diamonds or a recharge stays locked until the server opens it, because
    // isNotLockedBy() is always false for kOwn.
    return {hasKind() ? ActCondition{ActCondition::kOwn} : ActCondition{ActCondition::kNumber, lock[0]}};
}

bool ActBoxModel::isNotLockedBy(const ActCondition& condition, int) const {
    return condition.kind == ActCondition::kNumber && getQueue().getCurNum(getId()).value_or(0) >= condition.value;
}

// With two numbers, the first is the kind and the second the amount: {1, 50} is a price of 50, {2,
// 30} a recharge of 30. A single number is the amount itself, and a negative one becomes 0.
ActBoxModel::Lock ActBoxModel::getLock() const {
    const std::vector<int>& lock = m_config.ulock;
    if (lock.empty()) return {};
    return hasKind() ? Lock{lock[1], lock[0] <= 1} : Lock{std::max(lock[0], 0), true};
}

bool ActBoxModel::isLockedByCond() const {
    return isLocked() && hasKind() && !getLock().isPrice && getLock().amount >= 0;
}

// True means only that a request was sent, not that the reward was granted. Taking uses the
// queue's subcmd, unlocking its other command.
bool ActBoxModel::requestPickUp() {
    if (!isOpening()) return false;
    const ActivityQueueBaseModel& queue = getQueue();
    ActivityManager::instance().onPickupNewActRewardRequest(queue.getConfig().subcmd, queue.getId(), getId());
    return true;
}

bool ActBoxModel::requestUnlock() {
    if (!isLocked()) return false;
    const ActivityQueueBaseModel& queue = getQueue();
    ActivityManager::instance().onUnlockActRequest(queue.getConfigOtherCmd(), queue.getId(), getId());
    return true;
}

// ---------------------------------------------------------------- rankings

std::string ActivityRankModel::getDesc() const {
    const auto [first, last] = std::pair(m_config.mix_ranking, m_config.max_ranking);
    return first == last ? Serialize::format("Activity_place", first)
                         : Serialize::format("Activity_places", first, last);
}
