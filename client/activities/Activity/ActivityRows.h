#pragma once

#include "Activity/ActivityBaseModel.h"

class ActivityExchangeModel : public ActivityBaseModel {
public:
    ActivityExchangeModel(ActivityQueueBaseModel& queue, const ActivityExchangeRow& config)
        : ActivityBaseModel(queue, config), m_config(config) {}

    ActRowKind getKind() const override { return ActRowKind::kExchange; }
    RewardList getRewardList() const override;
    virtual RewardList getNeedItemList() const;
    std::vector<ActCondition> getCondition() const override;  // the player has the needed items
    // The registered name of the exchange's tab in ActivitySeparatedPanel.
    virtual std::string getUITypeName() const { return "Activity.ActOpenTaskExchangeBtn"; }
    int64_t getCurNum() const override { return m_times; }
    std::string getLimitNum() const override { return std::to_string(getTotalCompleteTimes()); }
    std::string getWholeDescNum() const;  // remaining and maximum number of exchanges: 2/3
    virtual int getTotalCompleteTimes() const { return m_config.exchange_times; }
    void setCompleteTimes(int times);
    void increaseCompleteTimes() { setCompleteTimes(m_times + 1); }
    void requestExchange();  // tells the player if the exchange isn't open or an item is missing

private:
    const ActivityExchangeRow& m_config;
    int m_times = 0;
};

class ActBoxModel : public ActivityBaseModel {
public:
    ActBoxModel(ActivityQueueBaseModel& queue, const ActivityBoxRow& config)
        : ActivityBaseModel(queue, config), m_config(config) {}

    std::vector<ActCondition> getCondition() const override;
    bool isReached() const override { return m_claimsLeft > 0 || ActivityBaseModel::isReached(); }
    const std::string& getIconIamge() const { return m_config.icon; }
    struct Lock {
        int amount = 0;  // 0: nothing is needed
        // True for a price in diamonds, and if `ulock` has only one number. False for a recharge in yuan.
        bool isPrice = false;
    };
    Lock getLock() const;
    bool isLockedByCond() const;
    // How often a daily bundle (新春宝箱) can be taken now. 0 for other chests.
    int getClaimsLeft() const { return m_claimsLeft; }
    void setClaimsLeft(int claims) { m_claimsLeft = claims; }
    bool requestPickUp() override;
    bool requestUnlock();

protected:
    bool isNotLockedBy(const ActCondition& condition, int position) const override;

private:
    bool hasKind() const { return m_config.ulock.size() > 1; }
    const ActivityBoxRow& m_config;
    int m_claimsLeft = 0;
};

class ActivityRankModel : public ActivityBaseModel {
public:
    ActivityRankModel(ActivityQueueBaseModel& queue, const ActivityRankRow& config)
        : ActivityBaseModel(queue, config), m_config(config) {}
    ActRowKind getKind() const override { return ActRowKind::kRank; }
    std::string getDesc() const override;

private:
    const ActivityRankRow& m_config;
};
