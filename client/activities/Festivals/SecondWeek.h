#pragma once

#include "Festivals/SecondWeekTables.h"
#include "Gifts/ActOpenTaskQueueModel.h"

// The second week of a server: tasks by day, for whose day somebody leads, and a festival of tokens beside them.

class ActSecondWeekTaskQueueModel : public ActOpenTaskQueueModel {
public:
    using ActOpenTaskQueueModel::ActOpenTaskQueueModel;

    void initRows() override { addRows<ActOpenTaskModel, OpenTaskConfig>(); }
    void setCurNum(const ActivityInfo& info) override;
    std::optional<bool> getAllObjectState() const override;  // of today alone
    std::string getUITypeName(int) const override { return "Activity.ActivitySecondWeekTabsUI"; }
    std::string getGroupName(int day) const override;

    // The ranking of a day; null for an unknown one. Its leader is asked for, and may be nobody.
    static const SecondWeekDayRankingConfig* getHighestObject(int day);
    struct Leader {
        std::string name, value;
    };
    std::optional<Leader> getHighestDesc(int day) const;

private:
    std::map<int, std::pair<std::string, int>> m_leaders;  // names and values, by ranking
};

// How many tokens a lord holds opens what he can take or exchange.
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
    int getCurRank() const { return m_rank; }  // 0 for no place
    std::optional<bool> getAllObjectState() const override;
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    std::string getUITypeName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getItemName(ActRowKind kind) const override;
    bool showTimer() const override { return true; }

private:
    int64_t m_paid = 0;  // in yuan
    int m_rank = 0;
};
