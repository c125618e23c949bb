/*
 * Turns the server's record and the clock into a level and a state, and answers from the table
 * rows whether the next level can be begun or sped up. updateInfo() stores a record and ends in
 * updateState(), which everySecond() calls again when the time has run out. An end time in the
 * future means that an upgrade is running; otherwise the conditions decide the state. Subclasses
 * supply the rows, the check of a condition and the speed-up price. Observers of the model are
 * told first, then those of its queue.
 */
#include "Buildings/TerrUpgradeModel.h"

#include "Buildings/TerrQueue.h"
#include "Player/GamePlayer.h"
#include "platform/Log.h"
#include "shared/items/ItemIds.h"

int64_t TerrUpgradeModel::now() { return serverTime(); }

// ---------------------------------------------------------------- state

void TerrUpgradeModel::updateInfo(Info info) {
    if (info.level == 0 && !hasLevelZero()) {
        logLine("后端数据有误, id=" + std::to_string(info.id));
        info.level = 1;
    }
    if (info.state == TerrObjectState::kUpdating && info.start_time == info.end_time)
        logLine("the server sent an upgrade without a duration, id=" + std::to_string(info.id));
    // If no upgrade is running but the end time is in the future, the upgrade was finished early.
    if (info.state == TerrObjectState::kNormal && now() < info.end_time) info.end_time = -1;
    // Level, state and start time are stored before setEndTime(), because that call already
    // notifies observers and hands them this model.
    setLevel(info.level);
    m_state = info.state;
    m_upStartTime = info.start_time;
    setEndTime(info.end_time);
    // A record without this time leaves the known start of production untouched.
    if (info.last_auto_time) m_lastAutoTime = *info.last_auto_time;
    updateState();
}

bool TerrUpgradeModel::updateState() {
    const auto before = std::pair(m_state, m_level);
    if (now() < m_upEndTime) {
        m_state = TerrObjectState::kUpdating;
        startUpdate();
    } else {
        // Observers of the end still see the previous state, because the new one is calculated
        // only afterwards.
        endUpdate();
        m_state = stateByConditions();
    }
    // True only in the first call. A building that is found unlocked then gets its opening level
    // without a start of production, while one that is unlocked later begins to produce now.
    const bool isNew = !std::exchange(m_isDerived, true);
    if (m_level == 0 && !isLocked() && openingLevel() > 0) {
        setLevel(openingLevel());
        if (!isNew && m_lastAutoTime <= 0) m_lastAutoTime = now();
        m_state = isUpgrading() ? m_state : stateByConditions();  // the conditions of the next level apply now
    }
    return before != std::pair(m_state, m_level);
}

// The first unmet condition decides. Of three conditions, an unmet second one gives
// kCompleteLocked and an unmet third one gives kLocked. A single unmet condition gives kLocked,
// and an empty list gives kNormal.
TerrObjectState TerrUpgradeModel::stateByConditions() const {
    const auto conditions = getConditions();
    for (size_t i = 0; i < conditions.size(); ++i) {
        if (isNotLockedBy(conditions[i])) continue;
        return i + 1 < conditions.size() ? TerrObjectState::kCompleteLocked : TerrObjectState::kLocked;
    }
    return TerrObjectState::kNormal;
}

// A time that has passed, or -1, doesn't end a running upgrade here. The state stays as it is
// until updateState() is called.
void TerrUpgradeModel::setEndTime(int64_t endTime) {
    m_upEndTime = endTime;
    if (now() < endTime) {
        m_state = TerrObjectState::kUpdating;
        startUpdate();
    }
    notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
    if (TerrQueue* queue = queueToTell()) queue->notifyObservers(&TerrQueueObserver::onInfoChanged, *this);
}

void TerrUpgradeModel::startUpdate() {
    notifyObservers(&TerrUpgradeObserver::onUpgradeStart, *this);
    if (TerrQueue* queue = queueToTell()) queue->notifyObservers(&TerrQueueObserver::onUpgradeStart, queue->getId());
}

void TerrUpgradeModel::endUpdate() {
    notifyObservers(&TerrUpgradeObserver::onUpgradeEnd, *this);
    if (TerrQueue* queue = queueToTell()) queue->notifyObservers(&TerrQueueObserver::onUpgradeEnd, queue->getId());
    // Comes last, so that the queue's observers are told before it is emptied. The pointer is
    // cleared first, so this model no longer refers to the queue while removeAllObjects() runs.
    // This also happens if isQueueModel() is false.
    if (TerrQueue* queue = std::exchange(m_queue, nullptr)) queue->removeAllObjects();
}

void TerrUpgradeModel::everySecond() {
    if (!isUpgrading()) return;
    const int64_t left = getLeftTime();
    if (left == 0) {
        // The state is settled first, so observers receive the final 0 after onUpgradeEnd().
        // Observers of the queue don't receive that 0.
        updateState();
        return notifyObservers(&TerrUpgradeObserver::updateTime, left);
    }
    notifyObservers(&TerrUpgradeObserver::updateTime, left);
    if (TerrQueue* queue = queueToTell()) queue->notifyObservers(&TerrQueueObserver::updateTime, left, getProgress());
}

void TerrUpgradeModel::setQueue(TerrQueue* queue) {
    // A queue that is passed in before the upgrade has begun is ignored without notice, so the end
    // time must be set first. Null is always accepted.
    if (!queue || isUpgrading()) m_queue = queue;
}
int TerrUpgradeModel::getQueueId() const { return m_queue ? m_queue->getId() : 0; }

// ---------------------------------------------------------------- level and rows

int TerrUpgradeModel::getId() const {
    const auto row = getRow(m_level);
    return row ? row->id : 0;
}
void TerrUpgradeModel::setLevel(int level) { m_level = std::min(level, getMaxLevel()); }

bool TerrUpgradeModel::isMaxLevel() const {
    // At level 0 only a maximum of 0 counts. Above that, a table that ends early counts too: level
    // 12 is the last one if there is no row for 13, even with a maximum of 20.
    if (m_level == 0) return getMaxLevel() == 0;
    return m_level >= getMaxLevel() || !getRow(m_level + 1);
}

Found<TerrLevelRow> TerrUpgradeModel::getConfig() const {
    // At level 0 a locked building keeps getRow(0), which is the first row. With hasLevelZero(),
    // level 0 is an ordinary level and shows the row of level 1.
    const bool showsNext = (m_level > 0 || hasLevelZero()) && m_level < getMaxLevel();
    const auto next = showsNext ? getRow(m_level + 1) : nullptr;
    return next ? next : getRow(m_level);
}

std::string TerrUpgradeModel::getName() const {
    const auto row = getConfig();
    return row ? row->name : "";
}
std::string TerrUpgradeModel::getDescription() const {
    const auto row = getRow(m_level);
    return row ? row->desp : "";
}
std::string TerrUpgradeModel::getDescrNextLev() const {
    const auto row = getRow(m_level + 1);
    return row ? row->desp : "";
}
int64_t TerrUpgradeModel::getUpgradeTime() const {
    const auto row = getConfig();
    return row ? row->uptime : 0;
}
std::pair<int, int64_t> TerrUpgradeModel::getUpgradeCost() const {
    const auto row = getConfig();
    return row && !row->upcost.empty() ? row->upcost.front() : std::pair<int, int64_t>();
}
// Since these belong to the next level, something in use at level 5 becomes locked while a
// condition of level 6 isn't met.
std::vector<TerrCondition> TerrUpgradeModel::getConditions() const {
    const auto row = getConfig();
    return row ? row->upcondition : std::vector<TerrCondition>();
}
TerrCondition TerrUpgradeModel::getCondition() const {
    const auto row = getConfig();
    return row && !row->upcondition.empty() ? row->upcondition.front() : TerrCondition();
}

// ---------------------------------------------------------------- time

int64_t TerrUpgradeModel::getLeftTime() const { return std::max<int64_t>(0, m_upEndTime - now()); }

float TerrUpgradeModel::getProgress() const {
    const int64_t left = getLeftTime(), total = m_upEndTime - m_upStartTime;
    if (!isUpgrading() || left == 0 || total <= 0) return 0;
    // With a start at 1000 and an end at 1600, the time 1450 gives 150 / 600 = 0.25. The limit
    // matters if the clock is still before the start.
    return std::min(1.f, static_cast<float>(left) / static_cast<float>(total));
}

int64_t TerrUpgradeModel::getProductTime() const {
    return m_lastAutoTime > 0 && m_level > 0 ? std::max<int64_t>(0, now() - m_lastAutoTime) : 0;
}

// ---------------------------------------------------------------- requirements

TerrAnswer TerrUpgradeModel::isCostEnoughBy(int itemId, int64_t count) {
    const GamePlayer& player = GamePlayer::instance();
    // Only gold and diamonds are compared with what the player has; other items count as
    // sufficient.
    if (itemId == ItemId::kGold && !player.isEnoughGold(count)) return {TerrResponse::kFailByCost, "goldLack"};
    if (itemId == ItemId::kDiamond && !player.isEnoughDiamond(count)) return {TerrResponse::kFailByCost, "diamondLack"};
    return {};
}

// The first item that falls short decides the answer. Without a next row, nothing is missing.
TerrAnswer TerrUpgradeModel::isQualified() const {
    if (const auto next = getRow(m_level + 1)) {
        for (const auto& [itemId, count] : next->upcost) {
            if (TerrAnswer answer = isCostEnoughBy(itemId, count); !answer) return answer;
        }
    }
    return {};
}

TerrAnswer TerrUpgradeModel::canUpgrade(bool detailed) const {
    if (isMaxLevel()) return {TerrResponse::kFailByMaxLevel};
    const TerrAnswer cost = isQualified();
    // A running upgrade isn't kNormal either, so it gets the same answers as something locked.
    if (isOpening()) return cost;
    if (detailed && !cost) return {TerrResponse::kFailByLockedAndCost, cost.key};
    return {TerrResponse::kFailByLocked};
}

TerrResponse TerrUpgradeModel::canAccerlate(bool isPreview) const {
    if (!isPreview && !isUpgrading()) return TerrResponse::kFailByStateErr;
    // A preview counts the whole duration from the shown row, a running upgrade only the rest.
    const int64_t seconds = isPreview ? getUpgradeTime() : getLeftTime();
    if (seconds <= 0) return TerrResponse::kFailByTimeEnd;
    if (isMaxLevel()) return TerrResponse::kFailByMaxLevel;
    return isAccQualified(seconds) ? TerrResponse::kOK : TerrResponse::kFailByCost;
}

bool TerrUpgradeModel::isAccQualified(int64_t seconds) const {
    const int64_t cost = getAccerlateCost(seconds);
    // A price of 0 or less passes without looking at the player's diamonds.
    return cost <= 0 || GamePlayer::instance().isEnoughDiamond(cost);
}
