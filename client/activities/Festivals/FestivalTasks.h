#pragma once

#include "Gifts/ActOpenTaskQueueModel.h"

// Activities with tasks and exchanges that are only open on their own day.

// The new-year festival (新春庆典). Its tabs show tasks with different types of progress. The tab for exchanges is
// switched off in ActivityUIRuleConfig.
class ActNewYearQueueModel : public ActOpenTaskQueueModel {
public:
    using ActOpenTaskQueueModel::ActOpenTaskQueueModel;

    bool isOpenOn(int day) const override { return day == getActivityCreateDays(); }
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    std::string getUITypeName(int tab) const override;
    std::string getItemName(ActRowKind kind) const override;
    std::string getSubCSFileName(ActRowKind kind) const override;
    bool showTimer() const override { return false; }

protected:
    virtual bool isTaskTab(int tab) const;  // otherwise the tab shows exchanges
};

// The lantern festival (元宵灯会), with a page for tasks and a page for exchanging their tokens.
class ActLanternFesQueueModel : public ActNewYearQueueModel {
public:
    using ActNewYearQueueModel::ActNewYearQueueModel;

    std::optional<bool> getAllObjectState() const override;
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    std::string getName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getSubCSFileName(ActRowKind kind) const override;

protected:
    bool isTaskTab(int tab) const override { return tab == 1; }
};

// The daily tasks (每日任务) in a hall. The page shows only today's tasks.
class ActDailyTaskQueueModel : public ActOpenTaskQueueModel {
public:
    using ActOpenTaskQueueModel::ActOpenTaskQueueModel;

    void initRows() override { addRows<ActOpenTaskModel, OpenTaskConfig>(); }
    bool isOpenOn(int day) const override { return day == getActivityCreateDays(); }
    std::string getUITypeName(int tab) const override;
};

// The trial after a merge of servers (王者试炼). Its days count from the merge.
class ActKingTrialQueueModel : public ActDailyTaskQueueModel {
public:
    using ActDailyTaskQueueModel::ActDailyTaskQueueModel;
    int getActivityCreateDays() const override;
};
