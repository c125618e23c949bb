#pragma once

#include <functional>
#include <map>

#include "Missions/MissionLink.h"
#include "RewardItem.h"
#include "proto/Achievement.names.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/MissionTypes.h"

// The missions for the first wins of the day (每日首胜), and the tasks for the first wins in the opening goals
// (开服目标). They have their own panels, so other lists don't show them.
constexpr bool isSpecialAchieve(int id) { return id == 99998 || id == 99999; }

// A mission with its state and its table row. The row has only the columns that all missions share. For a main mission,
// missionRow<RoleMissionConfig>(achieve.getId()) returns the complete row.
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
    // For some types of missions, the progress isn't limited to the target.
    int getProgress() const;
    int getMaxProgress() const { return m_row->progress; }
    float getPercent() const;
    RewardList getRewardList() const { return rewardsOf(m_row->reward); }

    // True if a button can open the screen where the player completes the mission.
    bool hasGuider() const { return MissionLink(*m_row).exists(); }

private:
    int m_id;
    AchieveType m_type;
    AchieveState m_state{};
    int m_progress = 0;
    const MissionRow* m_row;
};

using Achieves = std::map<int, Achieve>;  // by id

// Finds the table row of a mission. missionTables() contains such functions by type of mission.
using FindMission = std::function<Found<MissionRow>(int id)>;
std::map<AchieveType, FindMission>& missionTables();
// Registers the table for a type of missions. readAchieves() ignores types without a registered table.
//
//   static const MissionTable<WeekGiftConfig> weekGifts(AchieveType::kWeekGift);
template <class Row>
struct MissionTable {
    explicit MissionTable(AchieveType type) {
        missionTables()[type] = [](int id) -> Found<MissionRow> { return Row::find(id); };
    }
};

// Base class of the managers that store missions.
class AchieveStore {
public:
    const Achieves& getAllAchieves(AchieveType type) const;
    const Achieve* getAchieve(AchieveType type, int id) const;  // null if there is no such mission
    bool hasAchieveFinish(AchieveType type) const;              // a reward can be taken

protected:
    ~AchieveStore() = default;
    Achieve* findAchieve(AchieveType type, int id);  // not const, so that the manager can change the mission
    std::map<AchieveType, Achieves> m_achieves;
};

// Reads a list of missions from a message. For some types, the message also contains the ids that are available now,
// and other missions are skipped.
Achieves readAchieves(const msg::msgachievement& list);
