#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Vip/VipConfig.h"
#include "proto/Vip.names.h"

inline constexpr Event<> vip_end{"vip_end"};  // a card ran out
inline constexpr Event<> vip_reward_state_changed{"vip_reward_state_changed"};

// A membership card that runs.
struct VipCard {
    int level = 0;  // 1 to 3
    int64_t startTime = 0, endTime = 0;
    std::set<VipReward> rewards;  // that can be claimed

    int64_t getLeftTime() const;
};

struct VipObserver {
    virtual void onGetVipInfo() {}
    virtual void onVipActivated(int /*maxLevel*/) {}
    virtual void updateVipTime(int64_t /*leftTime*/) {}  // every second, of the newest card

protected:
    ~VipObserver() = default;
};

// The player's membership cards. Each runs for itself; what they grant, PrivilegeManager knows.
class VipManager : public BaseModel<VipObserver>, public Singleton<VipManager> {
public:
    static constexpr int kCards = 3;

    VipManager();

    int getMaxMemberLevel() const;  // 0: none, up to 3
    // The levels of the cards that run.
    std::set<int> getMemberState() const;
    const VipCard* getCard(int level) const;  // null when it doesn't run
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

    std::map<int, VipCard> m_cards;  // by level
    bool m_hadReward = false;
    SecondTick m_tick{[this] { everySecond(); }};
};
