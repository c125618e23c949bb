#pragma once

#include "Activity/ActivityBase.h"
#include "Missions/AchieveManager.h"
#include "proto/Activity1.names.h"

// The limited-time offers (限时特惠), which the server makes one after another. An offer is a mission that is finished
// when the player has paid. When the time is over, the player can still buy the offer until the server sends the next
// one.
class ActivityLimitedTimePreferential : public ActivityBase, public AchieveObserver {
public:
    explicit ActivityLimitedTimePreferential(int id);
    ~ActivityLimitedTimePreferential() override;

    int getCurentAchieveId() const { return m_offer; }  // 0: no offer
    const Achieve* getOffer() const;                    // also null until the server has sent the offer's mission
    std::optional<bool> getAllObjectState() const override;
    int64_t getOfferTime() const;  // remaining seconds
    bool isOfferOver() const;
    // True if the dialog has already opened by itself. This happens only once until the game is restarted.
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
