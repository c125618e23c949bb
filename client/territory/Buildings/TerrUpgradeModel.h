#pragma once

#include <optional>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "shared/territory/TerrTables.h"

class TerrQueue;
class TerrUpgradeModel;

// Each call of TerrUpgradeModel::updateState() leads to onUpgradeStart() or onUpgradeEnd(), even if the state hasn't
// changed.
struct TerrUpgradeObserver {
    virtual void onInfoChanged(const TerrUpgradeModel&) {}
    virtual void onUpgradeStart(const TerrUpgradeModel&) {}
    virtual void onUpgradeEnd(const TerrUpgradeModel&) {}
    virtual void updateTime(int64_t /*leftTime*/) {}  // called every second during an upgrade

protected:
    ~TerrUpgradeObserver() = default;
};

// Base class of things that have a level and need time for the next one: buildings and technologies. Only the server
// raises the level, except that a building gets its first level when it is unlocked.
class TerrUpgradeModel : public BaseModel<TerrUpgradeObserver> {
public:
    // The data that the server sends.
    struct Info {
        int id = 0, level = 0;
        TerrObjectState state = TerrObjectState::kNormal;
        int64_t start_time = 0, end_time = 0;
        std::optional<int64_t> last_auto_time;
    };

    virtual ~TerrUpgradeModel() = default;

    void updateInfo(Info info);
    // Calculates the state from the current time and the conditions. Returns true if state or level have changed.
    bool updateState();

    TerrObjectState getState() const { return m_state; }
    bool isCompleteLocked() const { return m_state == TerrObjectState::kCompleteLocked; }
    bool isLocked() const { return m_state == TerrObjectState::kLocked || isCompleteLocked(); }
    bool isOpening() const { return m_state == TerrObjectState::kNormal; }
    bool isUpgrading() const { return m_state == TerrObjectState::kUpdating; }

    int getId() const;  // id of the row of the current level
    int getLevel() const { return m_level; }
    void setLevel(int level);
    virtual int getMaxLevel() const = 0;
    bool isMaxLevel() const;

    void setEndTime(int64_t endTime);
    int64_t getLeftTime() const;
    float getProgress() const;       // the remaining share of the upgrade's time, 0 to 1
    int64_t getProductTime() const;  // seconds since the current production began; collecting starts a new one

    // A queue is stored only during an upgrade.
    void setQueue(TerrQueue* queue);
    TerrQueue* getQueue() const { return m_queue; }
    int getQueueId() const;

    // Returns the row whose name, cost and conditions are shown. This is the row of the next level, or of the current
    // one if there is no next level. For a building that is still locked, it is the row of the first level.
    Found<TerrLevelRow> getConfig() const;
    virtual std::string getName() const;
    virtual std::string getDescription() const;  // of the current level
    std::string getDescrNextLev() const;
    int64_t getUpgradeTime() const;
    std::pair<int, int64_t> getUpgradeCost() const;  // the first item of the cost; {0, 0} if there is none
    virtual std::vector<TerrCondition> getConditions() const;
    TerrCondition getCondition() const;  // the first condition of getConfig()

    static TerrAnswer isCostEnoughBy(int itemId, int64_t count);
    TerrAnswer isQualified() const;
    // If `detailed` is set, the answer for something locked also says whether the player could pay.
    TerrAnswer canUpgrade(bool detailed = false) const;
    // `isPreview` is for an upgrade that hasn't begun yet.
    TerrResponse canAccerlate(bool isPreview = false) const;
    virtual int64_t getAccerlateCost(int64_t seconds) const = 0;
    bool isAccQualified(int64_t seconds) const;

protected:
    // Returns null if the table has no row for the level. For 0, returns the first row.
    virtual Found<TerrLevelRow> getRow(int level) const = 0;
    virtual bool isNotLockedBy(const TerrCondition& condition) const = 0;
    virtual int openingLevel() const { return 0; }       // the level after unlocking; 0: doesn't change
    virtual bool hasLevelZero() const { return false; }  // true if level 0 is a valid level in the server's data
    // True if the observers of the queue are also notified.
    virtual bool isQueueModel() const { return true; }
    static int64_t now();

private:
    TerrObjectState stateByConditions() const;
    void startUpdate();
    void endUpdate();
    void everySecond();
    TerrQueue* queueToTell() const { return isQueueModel() ? m_queue : nullptr; }

    int m_level = 0;
    TerrObjectState m_state = TerrObjectState::kNormal;
    int64_t m_upStartTime = -1, m_upEndTime = -1, m_lastAutoTime = -1;
    bool m_isDerived = false;
    TerrQueue* m_queue = nullptr;
    SecondTick m_tick{[this] { everySecond(); }};
};
