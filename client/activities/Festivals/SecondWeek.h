#pragma once

#include "Gifts/ActOpenTaskQueueModel.h"
#include "shared/activities/SecondWeekTables.h"

// The activities of a lord's second week. ActSecondWeekTaskQueueModel has tasks for each day and a daily ranking
// (次周目标). ActSecondWeekQueueModel is a festival with tokens (次周庆典).

class ActSecondWeekTaskQueueModel : public ActOpenTaskQueueModel {
public:
    using ActOpenTaskQueueModel::ActOpenTaskQueueModel;

    void initRows() override { addRows<ActOpenTaskModel, OpenTaskConfig>(); }
    void setCurNum(const ActivityInfo& info) override;
    std::optional<bool> getAllObjectState() const override;  // only today's tasks count
    std::string getUITypeName(int) const override { return "Activity.ActivitySecondWeekTabsUI"; }
    std::string getGroupName(int day) const override;

    // Returns the ranking of a day, or null. getHighestDesc() returns its leader, who must be requested first. There
    // may be no leader.
    static Found<SecondWeekDayRankingConfig> getHighestObject(int day);
    struct Leader {
        std::string name, value;
    };
    std::optional<Leader> getHighestDesc(int day) const;

private:
    std::map<int, std::pair<std::string, int>> m_leaders;  // name and value, by the activity id of the ranking
};

// A reward for recharging. It is only open if the lord has enough tokens (欢乐锦球).
class ActSecondRechargeModel : public ActivityRowModel<SecondWeekReceiveConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    std::vector<ActCondition> getCondition() const override;
    bool isValid() const override;
    std::string getDesc() const override;
    std::string getLimitNum() const override;
    std::string getCurDescNum() const override;
    bool requestPickUp() override;
};

class ActSecondExchangeModel : public ActivityExchangeModel {
public:
    ActSecondExchangeModel(ActivityQueueBaseModel& queue, const SecondWeekExchangeConfig& row)
        : ActivityExchangeModel(queue, row), m_row(row) {}
    RewardList getRewardList() const override { return rewardsOf(m_row.reward); }
    RewardList getNeedItemList() const override { return rewardsOf(m_row.cost); }
    std::vector<ActCondition> getCondition() const override;
    bool isValid() const override;
    std::string getDesc() const override;

private:
    const SecondWeekExchangeConfig& m_row;
};

class ActSecondWeekQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;

    void initRows() override;
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int) const override { return m_paid; }
    int getCurRank() const { return m_rank; }  // 0: not ranked
    std::optional<bool> getAllObjectState() const override;
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    std::string getUITypeName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getItemName(ActRowKind kind) const override;
    bool showTimer() const override { return true; }

private:
    int64_t m_paid = 0;  // recharged amount in yuan
    int m_rank = 0;
};
