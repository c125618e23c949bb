#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "LineUp/LineUp.h"
#include "RewardItem.h"
#include "RiverTower/TowerTables.h"
#include "proto/Towermaster.pb.h"

inline constexpr int kSingleTowerCengNum = 5;  // floors of a chapter

// Of the day's reward: which one, and which was taken.
enum class SingleTowerDayRewardState {
    kNone,
    kFreeReward,
    kMoneyReward
};

// The seat of a chapter's master, with who holds it.
class GameTowerMaster {
public:
    explicit GameTowerMaster(const TowerMasterConfig& config) : m_config(config) {}

    int getId() const { return m_config.id; }
    RewardList getReward() const { return rewardsOf(m_config.reward); }
    int getLevelLimit() const { return m_config.pass; }

    void updateInfor(const msg::msgtowermaster& holder = {}) { m_holder = holder; }
    const msg::msgtowermaster& getHolder() const { return m_holder; }
    bool isHaveTower() const { return m_holder.role_id() != 0; }
    bool isMyHeroList() const;  // it is the player's
    LineUp getLineUp() const;   // who defends it

private:
    const TowerMasterConfig& m_config;
    msg::msgtowermaster m_holder;
};

// How far the player has come in the river tower, and who its masters are.
class GameTowerData {
public:
    GameTowerData();

    // --- floors
    static int getMaxLevel() { return static_cast<int>(TierRewardConfig::rows().size()); }
    static std::vector<const TierRewardConfig*> getChaperList(int chapter);  // from below
    // The floor to fight next, or a passed one as long as its box waits. After the last one there is one more.
    int getLevelNum() const { return m_levelNum; }
    int getShownLevel() const { return std::min(m_levelNum, getMaxLevel()); }
    void setLevelNum(int floor);
    void setIsHaveBoxReward(bool hasBox) { m_hasBox = hasBox; }
    bool isHaveBoxReward() const;  // the current floor's box waits
    bool isPassed(int floor) const { return floor < m_levelNum || (floor == m_levelNum && m_hasBox); }
    int getCurentChapter() const;

    // --- the day's reward
    int getYesterdayLevel() const { return m_yesterdayLevel; }
    const DayRewardConfig* getDayReward() const { return DayRewardConfig::findFor(m_yesterdayLevel); }
    SingleTowerDayRewardState getIsReceiver() const { return m_received; }
    bool isCanReward() const { return getDayReward() && m_received == SingleTowerDayRewardState::kNone; }
    void setYesterdayLevel(int floor) { m_yesterdayLevel = floor; }
    void setIsReceiver(SingleTowerDayRewardState received) { m_received = received; }

    // --- rooms
    int getLeftTeamCount() const { return m_leftTeamCount; }  // so often he is paid for his help
    void setLeftTeamCount(int count) { m_leftTeamCount = count; }
    static bool isNotHaveTeam();
    static bool myNotTeamLeader();  // he helps somebody else

    // --- seats
    using Masters = google::protobuf::RepeatedPtrField<msg::msgtowermaster>;
    GameTowerMaster* getMaster(int id);
    const GameTowerMaster* getMaster(int id) const;
    const std::vector<GameTowerMaster>& getMasterlist() const { return m_masters; }
    std::vector<const GameTowerMaster*> getMyMasters() const;
    // The seat that each of the player's queues holds; 0: none. A new one joins the first free queue.
    const std::vector<int>& getQueues() const { return m_queues; }
    const GameTowerMaster* getHighestMaster() const;       // of those that somebody holds; null: nobody does
    std::set<int> getMasterAllHeroList(int except) const;  // who defends the player's other seats
    void updateMasterList(const Masters& masters);

    int64_t getCoolingEnd() const { return m_coolingEnd; }  // server seconds: until then the player can't contest
    void setCoolingTime(int64_t seconds);

    std::vector<msg::msgtowermasterlog> masterLog;    // the newest first
    std::vector<msg::msgtowermasterrolelog> roleLog;  // the player's own

private:
    int m_levelNum = 1;
    bool m_hasBox = false;
    int m_yesterdayLevel = 0;
    SingleTowerDayRewardState m_received = SingleTowerDayRewardState::kNone;
    int m_leftTeamCount = 0;
    std::vector<GameTowerMaster> m_masters;
    std::vector<int> m_queues;
    int64_t m_coolingEnd = 0;
};
