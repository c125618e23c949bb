#pragma once

#include "Activity/ActivityManager.h"
#include "Missions/MissionLink.h"
#include "shared/activities/OpenTaskConfig.h"

class ActOpenTaskQueueModel;

// A task of an activity such as the opening goals (开服目标). Most tasks belong to a day of the activity. The server
// counts the progress and says when the task is finished.
class ActOpenTaskModel : public ActivityRowModel<OpenTaskConfig> {
public:
    using ActivityRowModel::ActivityRowModel;

    // Always false for the tasks of the first wins (ActivityRookiePanel), because they have their own dialog and no red
    // dot.
    bool isValid() const override;
    bool isReached() const override;
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kOwn, m_row.progress}}; }
    int64_t getCurNum() const override;
    int getTarget() const { return m_row.progress; }
    int getGroup() const override { return m_row.open_num; }
    ProgressType getProgressType() const override { return m_row.progress_type; }
    MissionLink getWay() const { return MissionLink(m_row); }
};

// An exchange of the tokens that the player gets for tasks. It belongs to a day of the activity.
class ActOpenTaskExchangeModel : public ActivityExchangeModel {
public:
    ActOpenTaskExchangeModel(ActivityQueueBaseModel& queue, const OpenTaskExchangeConfig& row)
        : ActivityExchangeModel(queue, row), m_row(row) {}

    bool isValid() const override;
    bool isReached() const override { return isValid() && ActivityExchangeModel::isReached(); }
    int getGroup() const override { return m_row.open_num; }

private:
    const OpenTaskExchangeConfig& m_row;
};

// Tasks that open day by day, such as the opening goals (开服目标). Several other activities with daily tasks derive
// from this class.
class ActOpenTaskQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;

    void initRows() override;
    void applyInfo(const ActivityInfo& info, bool isWhole) override;
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int rowId) const override;
    std::optional<int64_t> getPayNum() const override;  // the highest progress of all tasks
    std::optional<int64_t> getCostNum() const override { return getPayNum(); }
    bool isDone(int rowId) const;
    // True if the tasks and exchanges of a day are open now.
    virtual bool isOpenOn(int day) const { return day <= getActivityCreateDays(); }
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }

    std::string getGroupName(int day) const override;
    int getDefaultGroup() const override;  // number of today, or of the last day
    std::string getUITypeName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getItemName(ActRowKind kind) const override;
    bool showTimer() const override { return true; }
    bool showExchangeBehaviour() const override { return true; }

private:
    struct Progress {
        int64_t number = 0;
        bool isDone = false;
    };
    std::map<int, Progress> m_progress;  // by row id
};
