#pragma once

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "shared/territory/TerrTables.h"

class TerrBuild;
class TerrUpgradeModel;

struct TerrQueueObserver {
    virtual void onQueueInfoChanged(int /*queueId*/) {}
    virtual void onQueueUpdateStart(int /*queueId*/) {}
    virtual void onQueueUpdateEnd(int /*queueId*/) {}
    // Called every second until the period of the queue ends.
    virtual void updateQueueTime(int64_t /*leftTime*/, int /*queueId*/) {}

    // About the building that is being upgraded in the queue.
    virtual void onInfoChanged(const TerrUpgradeModel&) {}
    virtual void onUpgradeStart(int /*queueId*/) {}
    virtual void onUpgradeEnd(int /*queueId*/) {}
    virtual void updateTime(int64_t /*leftTime*/, float /*shareLeft*/) {}
    virtual void onQueueUpgradeFree() {}  // the rest of the upgrade is free now

protected:
    ~TerrQueueObserver() = default;
};

// A numbered slot that is locked, open, or busy until a certain server time. Derived classes store what occupies the
// slot, for example a patrol.
class TerrQueue : public BaseModel<TerrQueueObserver> {
public:
    explicit TerrQueue(int index) : m_index(index) {}
    virtual ~TerrQueue() = default;

    int getId() const { return m_index; }
    int64_t getStartTime() const { return m_upStartTime; }
    int64_t getEndTime() const { return m_upEndTime; }
    int64_t getLeftTime() const;
    void setPeriod(int64_t startTime, int64_t endTime);

    // Calculates the state from the current time. Call this function before you show or use a queue.
    void updateState();
    TerrObjectState getState() const { return m_state; }
    bool isLocked() const { return m_state == TerrObjectState::kLocked; }
    bool isOpening() const { return m_state == TerrObjectState::kNormal; }
    bool isUpdating() const { return m_state == TerrObjectState::kUpdating; }

    virtual bool isEmpty() const = 0;
    virtual void removeAllObjects() = 0;
    // False if the queue is open regardless of its conditions.
    virtual bool needBuy() const { return true; }

protected:
    // The conditions that open the queue while it isn't busy. If there are none, defalutState() is used.
    virtual std::vector<TerrCondition> getConditions() const { return {}; }
    virtual bool isNotLockedBy(const TerrCondition&) const { return true; }
    virtual TerrObjectState defalutState() const { return TerrObjectState::kLocked; }
    // Called after each calculation of the state. The queue can then update its contents.
    virtual void updateObjects(TerrObjectState /*oldState*/) {}

private:
    TerrObjectState stateByConditions() const;
    void startUpdate();
    void endUpdate();
    void everySecond();

    int m_index;
    int64_t m_upStartTime = 0, m_upEndTime = 0;
    TerrObjectState m_state = TerrObjectState::kLocked;
    bool m_upIsUpdating = false;
    SecondTick m_tick{[this] { everySecond(); }};
};

// A build queue (建筑队列), in which one building at a time is upgraded. If the player can use the queue only for some
// time, the period of the queue is this time. The building itself stores the time of its upgrade.
class TerrBuildQueue : public TerrQueue {
public:
    using TerrQueue::TerrQueue;

    TerrBuild* getBuild() const { return m_build; }
    void setBuild(TerrBuild* build);
    TerrBuild* getUpgradingBuild() const;
    int64_t getBuildLeftTime() const;
    bool isEmpty() const override { return !getUpgradingBuild(); }
    void removeAllObjects() override { m_build = nullptr; }

    bool needBuy() const override { return getStartTime() >= 0 || getEndTime() >= 0; }
    int getBuyCost(int days) const;  // in diamonds; `days` must be 1 or 7
    bool isVipBuildQueue() const { return getId() == kTerrVipBuildQueueId; }

protected:
    // The conditions are never checked: a row with conditions makes the queue open.
    std::vector<TerrCondition> getConditions() const override;

private:
    Found<TerrBuildQueueConfig> getConfig() const { return TerrBuildQueueConfig::find(getId()); }
    TerrBuild* m_build = nullptr;
};
