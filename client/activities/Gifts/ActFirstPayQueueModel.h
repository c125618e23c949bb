#pragma once

#include <map>
#include <set>

#include "Activity/ActivityBase.h"

// The first recharge of each tier: three days of rewards, from its day on.
class ActFirstPayQueueModel : public ActivityBase {
public:
    static constexpr int kTiers = 3, kDays = 3;
    explicit ActFirstPayQueueModel(int id);

    std::string getPanelName() const override { return "NewActivity.ActivityFirstPayPanel"; }
    std::optional<bool> getAllObjectState() const override;
    void onGetActivityInfoRequest(int activityId) override;
    void onPickupActRewardRequest(int tier, int day);

    bool isPaid(int tier) const { return m_payTimes.contains(tier); }
    bool hasReceive(int tier, int day) const;           // it was taken
    bool hasRewardCanReceive(int tier, int day) const;  // it can be taken now
    bool hasRed(int tier) const;                        // one of its days can
    bool isShow() const;                                // there is still something to take

private:
    void onGetActivityInfoReply(const msg::msgs12000& reply);
    void onPickupActRewardReply(const msg::msgs12004& reply);

    std::map<int, int64_t> m_payTimes;  // by tier
    std::set<int> m_taken;
};
