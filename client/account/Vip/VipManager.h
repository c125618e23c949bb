#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "proto/Vip.names.h"
#include "shared/account/VipConfig.h"

inline constexpr Event<> vip_end{"vip_end"};  // a card has expired
inline constexpr Event<> vip_reward_state_changed{"vip_reward_state_changed"};

// An active membership card.
struct VipCard {
    int level = 0;  // 1 to 3
    int64_t startTime = 0, endTime = 0;
    std::set<VipReward> rewards;  // rewards that the player can claim now

    int64_t getLeftTime() const;
};

struct VipObserver {
    virtual void onGetVipInfo() {}
    virtual void onVipActivated(int /*maxLevel*/) {}
    virtual void updateVipTime(int64_t /*leftTime*/) {}  // called every second, for the card that was activated last

protected:
    ~VipObserver() = default;
};

// Stores the player's membership cards (会员卡). Each card has its own end time. PrivilegeManager returns what the
// cards grant.
class VipManager : public BaseModel<VipObserver>, public Singleton<VipManager> {
public:
    static constexpr int kCards = 3;

    VipManager();

    int getMaxMemberLevel() const;  // returns 0 to 3; 0: no card
    // Returns the levels of all active cards.
    std::set<int> getMemberState() const;
    const VipCard* getCard(int level) const;  // returns null if the card isn't active
    const VipCard* getNewestModel() const;
    bool isFullMember() const { return m_cards.size() == kCards; }
    bool hasVipReward() const;

    static std::string getCardName(int level);

    void onGetVipInfoRequest();
    void onVipRewardRequest(int level, VipReward reward);

private:
    void onGetVipInfoReply(const msg::msgs11700& reply);
    void onVipRewardReply(const msg::msgs11701& reply);
    void everySecond();
    void checkRewards();

    std::map<int, VipCard> m_cards;  // key: level
    bool m_hadReward = false;
    SecondTick m_tick{[this] { everySecond(); }};
};
