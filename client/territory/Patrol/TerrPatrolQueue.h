#pragma once

#include <map>
#include <string>

#include "Buildings/TerrQueue.h"
#include "RewardItem.h"
#include "proto/Building.names.h"
#include "shared/territory/TerrPatrolConfig.h"

class Hero;

// A patrol queue of the general's mansion. It is locked, free or busy, or the patrol is over and its rewards haven't
// been collected yet.
class TerrPatrolQueue : public TerrQueue {
public:
    explicit TerrPatrolQueue(const TerrPatrolConfig& config) : TerrQueue(config.id), m_config(config) {}

    void updateInfo(const msg::msgshogunbuilding& record);
    void begin(const msg::msgs11504& reply);
    void increaseBuyTime();

    const std::string& getName() const { return m_config.name; }
    int getBuyCost() const { return m_config.cost; }
    std::string getConditionDesc() const;

    // Returns the hero on patrol. Null if there is no patrol, or if the client has no data of this hero.
    const Hero* getHero() const;
    bool isFinished() const { return !isEmpty() && getLeftTime() == 0; }
    int getPatrolTimeType() const { return m_timeType; }  // id in TerrPatrolTimeConfig; 0: no patrol
    int getPatrolType() const { return m_patrolType; }
    const RewardList& getRewardList() const { return m_rewards; }
    // Texts about the events of this and earlier patrols, by server time.
    const std::map<int64_t, std::string>& getEventList() const { return m_events; }
    // Returns the items that this hero can find, without amounts.
    RewardList getConfigRewardList(int heroId) const;

    bool isEmpty() const override { return m_cardId == 0; }
    void removeAllObjects() override;  // called when the rewards have been collected
    bool needBuy() const override { return m_buyTime == 0 && isEmpty(); }

protected:
    std::vector<TerrCondition> getConditions() const override { return m_config.upcondition; }
    bool isNotLockedBy(const TerrCondition& condition) const override;
    TerrObjectState defalutState() const override { return TerrObjectState::kNormal; }

private:
    const TerrPatrolConfig& m_config;
    int64_t m_cardId = 0;
    int m_buyTime = 0, m_timeType = 0, m_patrolType = 0;
    RewardList m_rewards;
    std::map<int64_t, std::string> m_events;
};
