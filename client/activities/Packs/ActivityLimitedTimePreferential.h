#pragma once

#include "Activity/ActivityBase.h"
#include "Missions/AchieveManager.h"
#include "proto/Activity1.names.h"

// The offer that the server makes for a short time, one after another. It is a mission: bought, then claimed. When its
// time is over it can still be bought, until the server has another one.
class ActivityLimitedTimePreferential : public ActivityBase, public AchieveObserver {
public:
    explicit ActivityLimitedTimePreferential(int id);
    ~ActivityLimitedTimePreferential() override;

    int getCurentAchieveId() const { return m_offer; }  // 0: none
    const Achieve* getOffer() const;                    // null also while the server has yet to tell more of it
    std::optional<bool> getAllObjectState() const override;
    int64_t getOfferTime() const;  // seconds left
    bool isOfferOver() const;
    // Whether it has popped up by itself, which happens once a run.
    bool getIsHaveShow() const { return m_hasShown; }
    void setIsHaveShow() { m_hasShown = true; }

    void onGetActivityInfoRequest(int activityId) override;
    void onRefreshAchieve(AchieveType type) override;
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { onRefreshAchieve(type); }
    void onGetAchieveReward(AchieveType type, int id) override;

private:
    void onGetActivityInfoReply(const msg::msgs12047& reply);
    void setCurentAchieveId(int id);

    int m_offer = 0;
    int64_t m_offerStart = 0;
    bool m_hasShown = false;
};
