#pragma once

#include "Gifts/ActOpenTaskQueueModel.h"

// Tasks and exchanges that count on their day alone: those of earlier days are over, and light no dot.

// The new year: pages by kind of progress.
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
    virtual bool isTaskTab(int tab) const;  // else it shows the exchanges
};

// The lanterns: a page of tasks, and one on which their tokens are exchanged.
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

// In a hall, with today's tasks.
class ActDailyTaskQueueModel : public ActOpenTaskQueueModel {
public:
    using ActOpenTaskQueueModel::ActOpenTaskQueueModel;

    void initRows() override { addRows<ActOpenTaskModel, OpenTaskConfig>(); }
    bool isOpenOn(int day) const override { return day == getActivityCreateDays(); }
    std::string getUITypeName(int tab) const override;
};

// The same, in the days after servers were merged.
class ActKingTrialQueueModel : public ActDailyTaskQueueModel {
public:
    using ActDailyTaskQueueModel::ActDailyTaskQueueModel;
    int getActivityCreateDays() const override;
};
