#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "LineUp/LineUp.h"
#include "RewardItem.h"
#include "proto/Towermaster.pb.h"
#include "shared/campaigns/TowerTables.h"

inline constexpr int kSingleTowerCengNum = 5;  // number of floors in a chapter

// The daily reward (每日奖励) that the player has taken today.
enum class SingleTowerDayRewardState {
    kNone,
    kFreeReward,
    kMoneyReward
};

// A master's seat (塔主) and the lord who holds it. Each chapter of the river tower has one seat.
class GameTowerMaster {
public:
    explicit GameTowerMaster(const TowerMasterConfig& config) : m_config(config) {}

    int getId() const { return m_config.id; }
    RewardList getReward() const { return rewardsOf(m_config.reward); }
    int getLevelLimit() const { return m_config.pass; }

    void updateInfor(const msg::msgtowermaster& holder = {}) { m_holder = holder; }
    const msg::msgtowermaster& getHolder() const { return m_holder; }
    bool isHaveTower() const { return m_holder.role_id() != 0; }
    bool isMyHeroList() const;  // true if the player holds the seat
    LineUp getLineUp() const;   // heroes who defend the seat

private:
    const TowerMasterConfig& m_config;
    msg::msgtowermaster m_holder;
};

// The player's progress in the river tower (镇河塔), and the holders of the masters' seats.
class GameTowerData {
public:
    GameTowerData();

    // --- floors
    static int getMaxLevel() { return static_cast<int>(TierRewardConfig::rows().size()); }
    // The floors of a chapter, the lowest first.
    static std::vector<const TierRewardConfig*> getChaperList(int chapter);
    // The next floor to fight. If a won floor has a box, this stays the won floor until the player takes the box. After
    // the last floor, it is getMaxLevel() + 1.
    int getLevelNum() const { return m_levelNum; }
    int getShownLevel() const { return std::min(m_levelNum, getMaxLevel()); }
    void setLevelNum(int floor);
    void setIsHaveBoxReward(bool hasBox) { m_hasBox = hasBox; }
    bool isHaveBoxReward() const;  // the player has won the current floor, but hasn't taken its box yet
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
    // How often the player can still get a reward today for helping another lord.
    int getLeftTeamCount() const { return m_leftTeamCount; }
    void setLeftTeamCount(int count) { m_leftTeamCount = count; }
    static bool isNotHaveTeam();
    static bool myNotTeamLeader();  // the player is in another lord's room

    // --- seats
    using Masters = google::protobuf::RepeatedPtrField<msg::msgtowermaster>;
    GameTowerMaster* getMaster(int id);
    const GameTowerMaster* getMaster(int id) const;
    const std::vector<GameTowerMaster>& getMasterlist() const { return m_masters; }
    std::vector<const GameTowerMaster*> getMyMasters() const;
    // The player's seats by queue (一队, 二队, …). A free queue has the value 0, or is missing at the end of the list.
    // A new seat gets the first free queue.
    const std::vector<int>& getQueues() const { return m_queues; }
    const GameTowerMaster* getHighestMaster() const;  // the highest seat that has a holder, or null
    // The heroes who defend the player's seats, apart from the seat `except`.
    std::set<int> getMasterAllHeroList(int except) const;
    void updateMasterList(const Masters& masters);

    // Server time in seconds at which the player can contest a seat again.
    int64_t getCoolingEnd() const { return m_coolingEnd; }
    void setCoolingTime(int64_t seconds);

    std::vector<msg::msgtowermasterlog> masterLog;    // the newest first
    std::vector<msg::msgtowermasterrolelog> roleLog;  // the player's attacks, and the seats that he has lost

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
