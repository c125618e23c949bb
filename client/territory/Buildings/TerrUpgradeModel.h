#pragma once

#include <optional>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Buildings/TerrTables.h"

class TerrQueue;
class TerrUpgradeModel;

// Start and end are told again whenever the state is worked out anew: they say how things stand.
struct TerrUpgradeObserver {
    virtual void onInfoChanged(const TerrUpgradeModel&) {}
    virtual void onUpgradeStart(const TerrUpgradeModel&) {}
    virtual void onUpgradeEnd(const TerrUpgradeModel&) {}
    virtual void updateTime(int64_t /*leftTime*/) {}  // every second of an upgrade, with 0 at its end

protected:
    ~TerrUpgradeObserver() = default;
};

// Something that has a level and takes time to get to the next one: buildings, technologies. The server alone raises
// the level.
class TerrUpgradeModel : public BaseModel<TerrUpgradeObserver> {
public:
    // The server's record of it.
    struct Info {
        int id = 0, level = 0;
        TerrObjectState state = TerrObjectState::kNormal;
        int64_t start_time = 0, end_time = 0;
        std::optional<int64_t> last_auto_time;
    };

    virtual ~TerrUpgradeModel() = default;

    void updateInfo(Info info);
    // Works out the state from the clock and the conditions; true when state or level changed.
    bool updateState();

    TerrObjectState getState() const { return m_state; }
    bool isCompleteLocked() const { return m_state == TerrObjectState::kCompleteLocked; }
    bool isLocked() const { return m_state == TerrObjectState::kLocked || isCompleteLocked(); }
    bool isOpening() const { return m_state == TerrObjectState::kNormal; }
    bool isUpgrading() const { return m_state == TerrObjectState::kUpdating; }

    int getId() const;  // of the present level's row
    int getLevel() const { return m_level; }
    void setLevel(int level);
    virtual int getMaxLevel() const = 0;
    bool isMaxLevel() const;

    void setEndTime(int64_t endTime);
    int64_t getLeftTime() const;
    float getProgress() const;       // the share of the upgrade that is left
    int64_t getProductTime() const;  // seconds since the production began

    // Only while it upgrades.
    void setQueue(TerrQueue* queue);
    TerrQueue* getQueue() const { return m_queue; }
    int getQueueId() const;

    // The row that is shown: that of the next level, if there is one.
    const TerrLevelRow* getConfig() const;
    virtual std::string getName() const;
    virtual std::string getDescription() const;  // of the present level
    std::string getDescrNextLev() const;
    int64_t getUpgradeTime() const;
    std::pair<int, int64_t> getUpgradeCost() const;  // its first part; 0 for none
    virtual std::vector<TerrCondition> getConditions() const;
    TerrCondition getCondition() const;  // the first of the row that is shown

    static TerrAnswer isCostEnoughBy(int itemId, int64_t count);
    TerrAnswer isQualified() const;
    // `detailed` tells a missing cost of something locked too.
    TerrAnswer canUpgrade(bool detailed = false) const;
    // `isPreview` asks before the upgrade has begun.
    TerrResponse canAccerlate(bool isPreview = false) const;
    virtual int64_t getAccerlateCost(int64_t seconds) const = 0;
    bool isAccQualified(int64_t seconds) const;

protected:
    // Null beyond the last level; 0 gives the first row.
    virtual const TerrLevelRow* getRow(int level) const = 0;
    virtual bool isNotLockedBy(const TerrCondition& condition) const = 0;
    virtual int openingLevel() const { return 0; }       // with which it begins once it is unlocked
    virtual bool hasLevelZero() const { return false; }  // whether the server may say so
    // Whether those who follow the queue hear of it.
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
