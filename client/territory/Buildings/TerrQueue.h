#pragma once

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Buildings/TerrTables.h"

class TerrBuild;
class TerrUpgradeModel;

struct TerrQueueObserver {
    virtual void onQueueInfoChanged(int /*queueId*/) {}
    virtual void onQueueUpdateStart(int /*queueId*/) {}
    virtual void onQueueUpdateEnd(int /*queueId*/) {}
    virtual void updateQueueTime(int64_t /*leftTime*/, int /*queueId*/) {}  // every second, with 0 at the end

    // Of what is upgraded in the queue.
    virtual void onInfoChanged(const TerrUpgradeModel&) {}
    virtual void onUpgradeStart(int /*queueId*/) {}
    virtual void onUpgradeEnd(int /*queueId*/) {}
    virtual void updateTime(int64_t /*leftTime*/, float /*shareLeft*/) {}
    virtual void onQueueUpgradeFree() {}  // the rest costs nothing

protected:
    ~TerrQueueObserver() = default;
};

// A numbered slot: locked, open, or running a period that ends at a server time. What uses it is kept by its
// subclasses.
class TerrQueue : public BaseModel<TerrQueueObserver> {
public:
    explicit TerrQueue(int index) : m_index(index) {}
    virtual ~TerrQueue() = default;

    int getId() const { return m_index; }
    int64_t getStartTime() const { return m_upStartTime; }
    int64_t getEndTime() const { return m_upEndTime; }
    int64_t getLeftTime() const;
    void setPeriod(int64_t startTime, int64_t endTime);

    // Works out the state from the clock; whoever shows or uses a queue asks for it first.
    void updateState();
    TerrObjectState getState() const { return m_state; }
    bool isLocked() const { return m_state == TerrObjectState::kLocked; }
    bool isOpening() const { return m_state == TerrObjectState::kNormal; }
    bool isUpdating() const { return m_state == TerrObjectState::kUpdating; }

    virtual bool isEmpty() const = 0;
    virtual void removeAllObjects() = 0;
    // False: it is open for ever.
    virtual bool needBuy() const { return true; }

protected:
    // Once its period is over: open if all its conditions are met; without any it has a state of its own.
    virtual std::vector<TerrCondition> getConditions() const { return {}; }
    virtual bool isNotLockedBy(const TerrCondition&) const { return true; }
    virtual TerrObjectState defalutState() const { return TerrObjectState::kLocked; }
    // What it holds follows the state, which was worked out anew.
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

// A slot in which one building at a time is upgraded. Its period is its rental; the building counts its own time.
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
    int getBuyCost(int days) const;  // in diamonds, for 1 or 7 days
    bool isVipBuildQueue() const { return getId() == kTerrVipBuildQueueId; }

protected:
    // Any condition counts as met: a row that has one opens its queue.
    std::vector<TerrCondition> getConditions() const override;

private:
    const TerrBuildQueueConfig* getConfig() const { return TerrBuildQueueConfig::find(getId()); }
    TerrBuild* m_build = nullptr;
};
