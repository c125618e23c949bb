#pragma once

#include <set>
#include <vector>

#include "Activity/ActivityBase.h"

struct OpenTaskConfig;

// Rewards for the sum that the lord spends or recharges while the activity runs, or on one of its days. They are rows
// of OpenTaskConfig, and `progress` is what each takes.
class SumActivity : public ActivityBase {
public:
    explicit SumActivity(int id);

    virtual int64_t getMyConsumption() const { return m_sum; }
    std::vector<const OpenTaskConfig*> getTurnDatas() const;  // what is on offer now; what was taken comes last
    virtual std::string getDesc(const OpenTaskConfig& row) const;
    bool isReached(const OpenTaskConfig& row) const;
    bool hasTaskComplete(int rowId) const { return m_taken.contains(rowId); }  // it was taken
    bool hasRewardCanReceive() const;
    void onPickupActRewardRequest(int rowId);

    std::optional<bool> getAllObjectState() const override { return isUpdating() && hasRewardCanReceive(); }
    void onGetActivityInfoRequest(int activityId) override;
    void setTime(int64_t startTime, int64_t endTime, int activityId) override;

protected:
    virtual bool isOnOffer(const OpenTaskConfig& /*row*/) const { return true; }
    virtual bool isDaily() const { return false; }  // the sum begins anew each day

private:
    void onGetActivityInfoReply(const msg::msgs12008& reply);
    void onPickupActRewardReply(const msg::msgs12004& reply);

    int64_t m_sum = 0;
    std::set<int> m_taken;
};
