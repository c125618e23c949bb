/*
 * Holds the rows of one activity in three maps sorted by id and works out from them what the
 * player can take. buildRows() creates the rows from the configuration, applyInfo() writes the
 * server's state into them, and refreshRows() then lets them update their own state. A mark for
 * outdated state links this to ActivityManager: setDirty() sets it, updateInfo() sends a request
 * because of it, and a whole state clears it. The queries for tabs and groups build their results
 * anew from the maps at each call.
 */
#include "Activity/ActivityQueueBaseModel.h"

#include <algorithm>
#include <ranges>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityRows.h"
#include "Registry.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "proto/Activity.pb.h"

namespace {
using Rows = ActivityQueueBaseModel::Rows;

// An empty name stays empty, so that callers can detect a missing layout. "Foo" with the part
// "Item" gives "MenuScene/NodeUI/FooItem".
std::string layoutOf(const std::string& name, const char* part = "") {
    return name.empty() ? "" : "MenuScene/NodeUI/" + name + part;
}

bool canTake(const ActivityBaseModel* row) { return row->isOpening() && row->isValid(); }
bool hasOpen(const Rows& rows) {
    return std::ranges::any_of(rows, [](const auto& row) { return canTake(row.second.get()); });
}
bool hasOpen(const std::vector<ActivityBaseModel*>& rows) { return std::ranges::any_of(rows, canTake); }
}  // namespace

// ---------------------------------------------------------------- state

void ActivityQueueBaseModel::updateTimeInfo(const msg::msgactivity& entry) {
    // Must be read before the base class stores the new entry, or a change of the level would go
    // unnoticed.
    const int level = getOriginalLevel();
    ActivityBase::updateTimeInfo(entry);
    if (getOriginalLevel() == level) return;
    buildRows();  // the available rows depend on the lord's level when he got the activity
    // The new rows have lost the server's state, so it has to be requested again.
    m_isDirty = true;
}

// Replaces all row objects, so don't keep pointers from getObject() or getRow() across this call.
// States and numbers from the server are lost too.
void ActivityQueueBaseModel::buildRows() {
    for (Rows* rows : {&m_rewards, &m_exchanges, &m_ranks}) rows->clear();
    initRows();
    refreshRows();
}

void ActivityQueueBaseModel::applyInfo(const ActivityInfo& info, bool isWhole) {
    // A push with partial state leaves the mark as it is, because the rest may still be outdated.
    if (isWhole) m_isDirty = false;
    // If the message has only one of the two times, the other keeps its present value.
    if (info.startTime || info.endTime)
        setTime(info.startTime.value_or(getStartTime()), info.endTime.value_or(getEndTime()), getId());
    setCurNum(info);
    const auto setNumbers = [this](const ActivityInfo::Numbers& numbers, void (ActivityBaseModel::*set)(int)) {
        // Rows that the message leaves out get 0, and unknown ids are ignored. For the rows 1, 2
        // and 3, the single pair (2, 5) gives 0, 5 and 0. If the message lacks the field
        // altogether, setNumbers() isn't called and the old numbers stay.
        for (const auto& [id, row] : m_rewards) ((*row).*set)(0);
        for (const auto& [id, number] : numbers) {
            if (ActivityBaseModel* row = getObject(id)) (row->*set)(number);
        }
    };
    if (info.indexes) setNumbers(*info.indexes, &ActivityBaseModel::setRewardIndex);
    if (info.numbers) setNumbers(*info.numbers, &ActivityBaseModel::setRewardNumber);
    if (info.rewards) {
        for (const auto& [id, row] : m_rewards) {
            const bool isTaken = std::ranges::count(*info.rewards, id) > 0;
            // kLocked is provisional: refreshRows() at the end updates the state once all numbers
            // are stored.
            row->setState(isTaken ? ActObjectState::kCompleted : ActObjectState::kLocked);
        }
    }
    if (info.exchanges) {
        const std::map<int, int> times(info.exchanges->begin(), info.exchanges->end());
        // Goes through the rows and not through the message, so that exchanges missing from the
        // message are updated as well.
        for (const auto& [id, row] : m_exchanges) getExchange(id)->setCompleteTimes(valueIn(times, id));
    }
    refreshRows();
}

void ActivityQueueBaseModel::refreshRows() {
    // The ranks are left out; their state isn't updated here.
    for (const Rows* rows : {&m_rewards, &m_exchanges}) {
        for (const auto& [id, row] : *rows) row->updateState();
    }
}

void ActivityQueueBaseModel::setDirty(int reason) {
    const int reasons = getConfig().refresh_type;
    // All bits of the reason must be in refresh_type. With refresh_type 5, the reasons 1 and 4 set
    // the mark, but 2 and 6 don't. The mark is never cleared here.
    if ((reasons & reason) == reason) m_isDirty = true;
}

// Sending the request doesn't clear the mark, so another call before the reply sends it again.
void ActivityQueueBaseModel::updateInfo() {
    if (isDirty() || isAllwaysDirty()) ActivityManager::instance().requestActivityInfoBy(getCommand(), getId());
}

void ActivityQueueBaseModel::requestRecharge(int) { g_scene->openDialog("System.RechargeMainUI"); }

int ActivityQueueBaseModel::getConfigOtherCmd() const {
    constexpr int kExchange = 12014;
    return getConfig().othercmd > 0 ? getConfig().othercmd : kExchange;
}

std::string ActivityQueueBaseModel::getUITypeName(int tab) const {
    const std::string own = ActivityBase::getUITypeName(tab);
    return own.empty() ? "Activity.ActivityBaseUI" : own;
}

std::string ActivityQueueBaseModel::getCSFileName(int tab) const {
    const std::string ofTab = ActivityBase::getCSFileName(tab);
    return ofTab.empty() ? layoutOf(getConfig().csfile) : ofTab;
}
// A kind of activity gets its own row view simply by registering one: type_name "Foo" and an
// exchange give "Activity.ActivityFooExchangeItemView". If that name isn't registered, the common
// view is used.
std::string ActivityQueueBaseModel::getItemName(ActRowKind kind) const {
    const char* what = kind == ActRowKind::kExchange ? "Exchange" : kind == ActRowKind::kRank ? "Rank" : "";
    const std::string own = "Activity.Activity" + getConfig().type_name + what + "ItemView";
    return Registry::find(own) ? own : "Activity.ActivityItemView";
}
std::string ActivityQueueBaseModel::getSubCSFileName(ActRowKind kind) const {
    return kind == ActRowKind::kReward ? layoutOf(getConfig().csfile, "Item") : "";
}

// The column panel lets several kinds share a dialog. If it is empty, type_name "Foo" gives
// "Activity.ActivityFooPanel".
std::string ActivityQueueBaseModel::getPanelName() const {
    const std::string& panel = getConfig().panel;
    return "Activity.Activity" + (panel.empty() ? getConfig().type_name : panel) + "Panel";
}

// ---------------------------------------------------------------- rows

ActivityBaseModel* ActivityQueueBaseModel::getObject(int rowId) const { return findIn(m_rewards, rowId); }
ActivityExchangeModel* ActivityQueueBaseModel::getExchange(int rowId) const {
    // The cast isn't checked, so the models passed to addExchanges() must derive from
    // ActivityExchangeModel.
    return static_cast<ActivityExchangeModel*>(findIn(m_exchanges, rowId));
}

ActivityBaseModel* ActivityQueueBaseModel::getRow(ActRowKind kind, int rowId) const {
    return findIn(kind == ActRowKind::kReward     ? m_rewards
                  : kind == ActRowKind::kExchange ? m_exchanges
                                                  : m_ranks,
                  rowId);
}

ActivityBaseModel* ActivityQueueBaseModel::getNextObject() const {
    // The map is sorted by id, so this finds the lowest id that isn't completed, whether or not it
    // can be taken yet.
    const auto next = std::ranges::find_if(m_rewards, [](const auto& row) { return !row.second->isCompleted(); });
    return next == m_rewards.end() ? nullptr : next->second.get();
}

// Exchanges count only if the activity has no reward rows. No value means that it has no rows at
// all; false means that nothing can be taken or the activity isn't running.
std::optional<bool> ActivityQueueBaseModel::getAllObjectState() const {
    const Rows& rows = m_rewards.empty() ? m_exchanges : m_rewards;
    if (rows.empty()) return {};
    return isUpdating() && hasOpen(rows);
}

bool ActivityQueueBaseModel::getAllExchangeObjectState() const { return isUpdating() && hasOpen(m_exchanges); }

std::optional<bool> ActivityQueueBaseModel::getStateOrMore() const {
    const Rows& rows = m_rewards.empty() ? m_exchanges : m_rewards;
    // The qualified name avoids the virtual call. An override of getAllObjectState() can thus
    // return getStateOrMore() without endless recursion.
    const auto state = ActivityQueueBaseModel::getAllObjectState();
    const bool hasMore = std::ranges::any_of(rows, [](const auto& row) {
        return row.second->isLocked() || (row.second->isOpening() && !canTake(row.second.get()));
    });
    // One locked row and nothing to take gives no value, while rows that are all completed give
    // false. True stays true.
    return state == false && isUpdating() && hasMore ? std::nullopt : state;
}

std::vector<ActivityBaseModel*> ActivityQueueBaseModel::getObjectsOfTab(int tab) const {
    const ActivityUIRuleConfig* config = getUIConfig(tab);
    std::vector<ActivityBaseModel*> rows;
    for (const auto& [id, row] : m_rewards) {
        if (!config || config->shows(row->getProgressType())) rows.push_back(row.get());
    }
    return rows;
}

std::optional<bool> ActivityQueueBaseModel::getObjectStateByRuleIndex(int tab) const {
    const ActivityUIRuleConfig* config = getUIConfig(tab);
    // A tab without a filter stands for the whole activity, so this virtual call also respects an
    // override that returns no value.
    if (!config || config->filter_ids.empty()) return getAllObjectState();
    return isUpdating() && hasOpen(getObjectsOfTab(tab));
}

std::vector<ActivityQueueBaseModel::Group> ActivityQueueBaseModel::getGroups(bool ofExchanges) const {
    std::map<int, Group> groups;
    for (const auto& [id, row] : ofExchanges ? m_exchanges : m_rewards) {
        const int number = row->getGroup();
        // Rows without a positive number belong to no group. The group numbers 3, 0, 1 and 3 give
        // group 1 with one row and then group 3 with two.
        if (number <= 0) continue;
        groups[number].number = number;
        groups[number].rows.push_back(row.get());
    }
    const auto sorted = std::views::values(groups);
    return {sorted.begin(), sorted.end()};
}

std::vector<ActivityBaseModel*> ActivityQueueBaseModel::getGroupListBy(int index, bool ofExchanges) const {
    const std::vector<Group> groups = getGroups(ofExchanges);
    // The index is a position and not a group number. With the groups 1 and 3, index 2 returns
    // group 3, and the indexes 0 and 3 return no rows.
    const bool exists = index >= 1 && index <= static_cast<int>(groups.size());
    return exists ? groups[static_cast<size_t>(index) - 1].rows : std::vector<ActivityBaseModel*>();
}

std::map<int, int64_t> ActivityQueueBaseModel::getGroupRewardListBy(int index, bool ofExchanges) const {
    std::map<int, int64_t> sums;
    for (const ActivityBaseModel* row : getGroupListBy(index, ofExchanges)) {
        // The same item in several rows is added up: two rows with 5 of item 7 give 10.
        for (const RewardItem& item : row->getRewardList()) sums[item.id] += item.count;
    }
    return sums;
}

bool ActivityQueueBaseModel::getObjectStateByGroupIndex(int index, bool ofExchanges) const {
    // An index without a group has no rows and therefore gives false.
    return isUpdating() && hasOpen(getGroupListBy(index, ofExchanges));
}
