#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Activity/ActivityTypes.h"
#include "Item/ItemTables.h"
#include "Missions/MissionTypes.h"
#include "RewardItem.h"

class ActivityQueueBaseModel;

// What the tables of rewards have in common; each adds what its rows need. One table may serve several activities.
struct ActivityRow {
    int id = 0;
    int activity_id = 0;              // 0: for all that use the table
    std::pair<int, int> level_limit;  // of the lord when the activity began; 0: any
    int people = 0;                   // how often the reward can be taken
    ItemPairs reward;
    std::string desc;

    bool isSuitable(int activityId, int level) const;
    FIELDS(id, activity_id, level_limit, people, reward, desc);
};

// Something that a reward needs.
struct ActCondition {
    enum Kind {
        kOwn = 1,      // the row's own number reaches the value
        kNumber = 2,   // the activity's number does: that of the condition's position
        kExactly = 3,  // the activity's number is the value
        kEntry = 4,    // its number for the key is; without a key, it reaches the value
        kItems = 5,    // the player has so many of the item `key`
        kDay = 6,      // the activity has reached this day
        kAtMost = 7    // its number exists and isn't above the value
    };
    int kind = 0;
    int64_t value = 0;
    int key = 0;
};

// A row of an activity: a reward, what it needs, and whether it was taken.
class ActivityBaseModel {
public:
    ActivityBaseModel(ActivityQueueBaseModel& queue, const ActivityRow& config);
    virtual ~ActivityBaseModel() = default;
    ActivityBaseModel(const ActivityBaseModel&) = delete;
    ActivityBaseModel& operator=(const ActivityBaseModel&) = delete;

    int getId() const { return m_config.id; }
    ActivityQueueBaseModel& getQueue() const { return m_queue; }
    virtual ActRowKind getKind() const { return ActRowKind::kReward; }

    // --- its state
    ActObjectState getState() const { return m_state; }
    void setState(ActObjectState state) { m_state = state; }
    bool isLocked() const { return m_state == ActObjectState::kLocked; }
    bool isOpening() const;  // it can be taken now
    bool isCompleted() const { return m_state == ActObjectState::kCompleted; }
    // By what it needs; what was taken or given up stays so.
    void updateState();
    virtual bool isReached() const;
    virtual bool isValid() const { return true; }                          // its day has come; else it lights no dot
    virtual std::vector<ActCondition> getCondition() const { return {}; }  // without any it can be taken
    virtual int64_t getCurNum() const { return 0; }                        // the row's own number

    // --- what it shows
    virtual std::string getDesc() const { return m_config.desc; }
    virtual RewardList getRewardList() const { return rewardsOf(m_config.reward); }
    // Its first condition and how far the player is: "15级" and "12".
    virtual std::string getLimitNum() const;
    virtual std::string getCurDescNum() const;
    virtual int getGroup() const { return 0; }                   // the tab of the page on which it stands; 0 for none
    virtual ProgressType getProgressType() const { return {}; }  // for tabs that show one kind

    // Of races: how many have taken it, and the player's place among those who reached it.
    int getRewardNumber() const { return m_rewardNumber; }
    void setRewardNumber(int number) { m_rewardNumber = number; }
    int getRewardIndex() const { return m_rewardIndex; }
    void setRewardIndex(int index) { m_rewardIndex = index; }
    int getRewardLimitNum() const { return m_config.people; }
    bool isFinish() const { return m_rewardNumber >= m_config.people; }
    void finish();  // others have taken the last one

    // False, and nothing is asked, while it can't be taken.
    virtual bool requestPickUp();

protected:
    virtual bool isNotLockedBy(const ActCondition& condition, int position) const;

private:
    std::pair<int64_t, int64_t> firstGoal() const;  // how far, and the goal

    ActivityQueueBaseModel& m_queue;
    const ActivityRow& m_config;
    ActObjectState m_state = ActObjectState::kLocked;
    int m_rewardNumber = 0, m_rewardIndex = 0;
};

// The same with its row of a table, m_row.
template <class Config>
class ActivityRowModel : public ActivityBaseModel {
public:
    ActivityRowModel(ActivityQueueBaseModel& queue, const Config& row) : ActivityBaseModel(queue, row), m_row(row) {}

protected:
    const Config& m_row;
};
