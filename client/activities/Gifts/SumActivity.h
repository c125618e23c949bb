#pragma once

#include <set>
#include <vector>

#include "Activity/ActivityBase.h"

struct OpenTaskConfig;

// Base class of activities with rewards for the total amount that the player spends or recharges. The rewards are rows
// of OpenTaskConfig, and `progress` is the needed amount.
class SumActivity : public ActivityBase {
public:
    explicit SumActivity(int id);

    virtual int64_t getMyConsumption() const { return m_sum; }
    // All rewards that the activity offers now, also those that the player hasn't reached yet. Taken ones come last.
    std::vector<const OpenTaskConfig*> getTurnDatas() const;
    virtual std::string getDesc(const OpenTaskConfig& row) const;
    bool isReached(const OpenTaskConfig& row) const;
    bool hasTaskComplete(int rowId) const { return m_taken.contains(rowId); }  // the reward has been taken
    bool hasRewardCanReceive() const;
    void onPickupActRewardRequest(int rowId);

    std::optional<bool> getAllObjectState() const override { return isUpdating() && hasRewardCanReceive(); }
    void onGetActivityInfoRequest(int activityId) override;
    void setTime(int64_t startTime, int64_t endTime, int activityId) override;

protected:
    virtual bool isOnOffer(const OpenTaskConfig& /*row*/) const { return true; }
    virtual bool isDaily() const { return false; }  // the sum starts at 0 each day

private:
    void onGetActivityInfoReply(const msg::msgs12008& reply);
    void onPickupActRewardReply(const msg::msgs12004& reply);

    int64_t m_sum = 0;
    std::set<int> m_taken;
};
