#pragma once

#include <functional>
#include <map>

#include "Missions/AchieveTables.h"
#include "Missions/MissionLink.h"
#include "Missions/MissionTypes.h"
#include "RewardItem.h"
#include "proto/Achievement.names.h"

// The daily first wins. They are missions like others, but lists leave them out.
constexpr bool isSpecialAchieve(int id) { return id == 99998 || id == 99999; }

// A mission as the server reports it, with its row of the type's table. What a table has beyond the shared columns is
// found by missionRow<RoleMissionConfig>(achieve.getId()).
class Achieve {
public:
    Achieve(AchieveType type, const msg::msgprogress& record, const MissionRow& row);

    int getId() const { return m_id; }
    AchieveType getType() const { return m_type; }
    AchieveState getState() const { return m_state; }
    void setState(AchieveState state) { m_state = state; }
    void updateInfo(const msg::msgprogress& record);
    bool isFinished() const { return m_state == AchieveState::kHaseFinish; }
    bool isClaimed() const { return m_state == AchieveState::kHaseReward; }

    const MissionRow& getConfig() const { return *m_row; }
    const std::string& getName() const { return m_row->name; }
    // Main line, merit, prestige and gifts count on beyond their target.
    int getProgress() const;
    int getMaxProgress() const { return m_row->progress; }
    float getPercent() const;
    RewardList getRewardList() const { return rewardsOf(m_row->reward); }

    // Whether there is a way to where it is done.
    bool hasGuider() const { return MissionLink(*m_row).exists(); }

private:
    int m_id;
    AchieveType m_type;
    AchieveState m_state{};
    int m_progress = 0;
    const MissionRow* m_row;
};

using Achieves = std::map<int, Achieve>;  // by id

// A feature names the table of its type of missions; without one the type's lists are ignored:
//
//   static const MissionTable<WeekGiftConfig> weekGifts(AchieveType::kWeekGift);
using FindMission = std::function<const MissionRow*(int id)>;
std::map<AchieveType, FindMission>& missionTables();
template <class Row>
struct MissionTable {
    explicit MissionTable(AchieveType type) {
        missionTables()[type] = [](int id) -> const MissionRow* { return Row::find(id); };
    }
};

// What the managers of missions answer about those that they keep.
class AchieveStore {
public:
    const Achieves& getAllAchieves(AchieveType type) const;
    const Achieve* getAchieve(AchieveType type, int id) const;  // null when there is none
    bool hasAchieveFinish(AchieveType type) const;              // a reward waits

protected:
    ~AchieveStore() = default;
    Achieve* findAchieve(AchieveType type, int id);  // to change it
    std::map<AchieveType, Achieves> m_achieves;
};

// A list of missions as the server sends it. Of some types only what is on offer counts.
Achieves readAchieves(const msg::msgachievement& list);
