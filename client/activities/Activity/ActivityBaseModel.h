#pragma once

#include <string>
#include <utility>
#include <vector>

#include "RewardItem.h"
#include "shared/activities/ActivityRow.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/MissionTypes.h"

class ActivityQueueBaseModel;

// A condition for taking a reward. "The activity's number" is ActivityQueueBaseModel::getCurNum().
struct ActCondition {
    enum Kind {
        kOwn = 1,      // the row's getCurNum() is at least the value
        kNumber = 2,   // the activity's number at the condition's position is at least the value
        kExactly = 3,  // the activity's number is equal to the value
        kEntry = 4,  // the activity's number for the key is equal to the value; without a key, it is at least the value
        kItems = 5,  // the player has at least this many of the item `key`
        kDay = 6,    // the activity has reached this day
        kAtMost = 7  // the activity's number exists and is at most the value
    };
    int kind = 0;
    int64_t value = 0;
    int key = 0;
};

// A row of a queue activity: a reward with its conditions and its state.
class ActivityBaseModel {
public:
    ActivityBaseModel(ActivityQueueBaseModel& queue, const ActivityRow& config);
    virtual ~ActivityBaseModel() = default;
    ActivityBaseModel(const ActivityBaseModel&) = delete;
    ActivityBaseModel& operator=(const ActivityBaseModel&) = delete;

    int getId() const { return m_config.id; }
    ActivityQueueBaseModel& getQueue() const { return m_queue; }
    virtual ActRowKind getKind() const { return ActRowKind::kReward; }

    // --- state
    ActObjectState getState() const { return m_state; }
    void setState(ActObjectState state) { m_state = state; }
    bool isLocked() const { return m_state == ActObjectState::kLocked; }
    bool isOpening() const;  // the conditions are met, the reward isn't taken yet, and the activity is running
    bool isCompleted() const { return m_state == ActObjectState::kCompleted; }
    // Checks the conditions and locks or unlocks the row. The state of a row that was taken or given up doesn't change.
    void updateState();
    virtual bool isReached() const;
    // False if the row isn't open now or has its own dialog. Such a row causes no red dot.
    virtual bool isValid() const { return true; }
    // The conditions that isReached() checks by default. Without conditions, isReached() returns true.
    virtual std::vector<ActCondition> getCondition() const { return {}; }
    virtual int64_t getCurNum() const { return 0; }  // the progress for ActCondition::kOwn

    // --- texts and rewards
    virtual std::string getDesc() const { return m_config.desc; }
    virtual RewardList getRewardList() const { return rewardsOf(m_config.reward); }
    // The goal of the first condition, such as "15级", and the player's progress, such as "12".
    virtual std::string getLimitNum() const;
    virtual std::string getCurDescNum() const;
    // Number of the group to which the row belongs; 0 for none.
    virtual int getGroup() const { return 0; }
    virtual ProgressType getProgressType() const { return {}; }  // for tabs that show only some types of tasks

    // For races with a limited number of places: how many places are taken, and the player's own place (0 for none).
    int getRewardNumber() const { return m_rewardNumber; }
    void setRewardNumber(int number) { m_rewardNumber = number; }
    int getRewardIndex() const { return m_rewardIndex; }
    void setRewardIndex(int index) { m_rewardIndex = index; }
    int getRewardLimitNum() const { return m_config.people; }
    bool isFinish() const { return m_rewardNumber >= m_config.people; }
    void finish();  // all places of the race are taken

    // By default, returns false and sends no request if isOpening() is false.
    virtual bool requestPickUp();

protected:
    virtual bool isNotLockedBy(const ActCondition& condition, int position) const;

private:
    std::pair<int64_t, int64_t> firstGoal() const;  // progress and goal

    ActivityQueueBaseModel& m_queue;
    const ActivityRow& m_config;
    ActObjectState m_state = ActObjectState::kLocked;
    int m_rewardNumber = 0, m_rewardIndex = 0;
};

// A row that can read all columns of its table through m_row.
template <class Config>
class ActivityRowModel : public ActivityBaseModel {
public:
    ActivityRowModel(ActivityQueueBaseModel& queue, const Config& row) : ActivityBaseModel(queue, row), m_row(row) {}

protected:
    const Config& m_row;
};
