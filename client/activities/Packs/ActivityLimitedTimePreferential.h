#pragma once

#include "Activity/ActivityBase.h"
#include "Missions/AchieveManager.h"
#include "proto/Activity1.names.h"

// The limited-time offers (限时特惠), which the server makes one after another. An offer is a mission that is finished
// when the player has paid. The player can still buy an offer after its time is over.
class ActivityLimitedTimePreferential : public ActivityBase, public AchieveObserver {
public:
    explicit ActivityLimitedTimePreferential(int id);
    ~ActivityLimitedTimePreferential() override;

    int getCurentAchieveId() const { return m_offer; }  // 0: no offer
    // Returns the offer that the player can buy or whose reward he can take, or null.
    const Achieve* getOffer() const;
    std::optional<bool> getAllObjectState() const override;
    int64_t getOfferTime() const;  // remaining seconds
    bool isOfferOver() const;
    // True if the dialog has already opened by itself since the client started. Then it doesn't open by itself again.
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
