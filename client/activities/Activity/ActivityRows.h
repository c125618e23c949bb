#pragma once

#include "Activity/ActivityBaseModel.h"

// Items for items, so many times.
struct ActivityExchangeRow : ActivityRow {
    int exchange_id = 0;  // of TargetConfig
    int exchange_times = 1;
    MORE_FIELDS(ActivityRow, exchange_id, exchange_times);
};

class ActivityExchangeModel : public ActivityBaseModel {
public:
    ActivityExchangeModel(ActivityQueueBaseModel& queue, const ActivityExchangeRow& config)
        : ActivityBaseModel(queue, config), m_config(config) {}

    ActRowKind getKind() const override { return ActRowKind::kExchange; }
    RewardList getRewardList() const override;
    virtual RewardList getNeedItemList() const;
    std::vector<ActCondition> getCondition() const override;  // by default that the player has these items
    virtual std::string getUITypeName() const { return "Activity.ActOpenTaskExchangeBtn"; }  // the view that shows it
    int64_t getCurNum() const override { return m_times; }
    std::string getLimitNum() const override { return std::to_string(getTotalCompleteTimes()); }
    std::string getWholeDescNum() const;  // how often it can still be made: 2/3
    virtual int getTotalCompleteTimes() const { return m_config.exchange_times; }
    void setCompleteTimes(int times);
    void increaseCompleteTimes() { setCompleteTimes(m_times + 1); }
    void requestExchange();  // the player is told when something for it is lacking

private:
    const ActivityExchangeRow& m_config;
    int m_times = 0;
};

// A chest that may have to be unlocked first.
struct ActivityBoxRow : ActivityRow {
    // One number: what the activity's number has to reach. Two: how it is unlocked (0: it is open; 1: for diamonds;
    // above: by a recharge), and the amount.
    std::vector<int> ulock;
    std::string icon;
    MORE_FIELDS(ActivityRow, ulock, icon);
};

class ActBoxModel : public ActivityBaseModel {
public:
    ActBoxModel(ActivityQueueBaseModel& queue, const ActivityBoxRow& config)
        : ActivityBaseModel(queue, config), m_config(config) {}

    std::vector<ActCondition> getCondition() const override;
    bool isReached() const override { return m_claimsLeft > 0 || ActivityBaseModel::isReached(); }
    const std::string& getIconIamge() const { return m_config.icon; }
    struct Lock {
        int amount = 0;        // 0: there is nothing to pay
        bool isPrice = false;  // else it is to be recharged
    };
    Lock getLock() const;
    bool isLockedByCond() const;
    // How often it can be taken now, as the server says.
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

// What the places of a ranking get.
struct ActivityRankRow : ActivityRow {
    int mix_ranking = 0, max_ranking = 0;
    MORE_FIELDS(ActivityRow, mix_ranking, max_ranking);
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
