#pragma once

#include <map>
#include <set>

#include "Activity/ActivityBase.h"

// The first recharge (首充), with several tiers. When the sum of the player's recharges reaches a tier, he can take its
// first reward. Its other two rewards follow on the next two days.
class ActFirstPayQueueModel : public ActivityBase {
public:
    static constexpr int kTiers = 3, kDays = 3;
    explicit ActFirstPayQueueModel(int id);

    std::string getPanelName() const override { return "NewActivity.ActivityFirstPayPanel"; }
    std::optional<bool> getAllObjectState() const override;
    void onGetActivityInfoRequest(int activityId) override;
    void onPickupActRewardRequest(int tier, int day);

    bool isPaid(int tier) const { return m_payTimes.contains(tier); }
    bool hasReceive(int tier, int day) const;           // the reward has been taken
    bool hasRewardCanReceive(int tier, int day) const;  // the reward can be taken now
    bool hasRed(int tier) const;                        // the tier has a reward that can be taken now
    bool isShow() const;                                // there are still rewards to take

private:
    void onGetActivityInfoReply(const msg::msgs12000& reply);
    void onPickupActRewardReply(const msg::msgs12004& reply);

    std::map<int, int64_t> m_payTimes;  // when the player reached each tier
    std::set<int> m_taken;
};
