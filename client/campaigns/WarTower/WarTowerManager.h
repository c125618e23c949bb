#pragma once

#include <map>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareManager.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Rewards/RewardBox.h"
#include "WarTower/WarTowerTables.h"
#include "proto/Drum.pb.h"

inline constexpr Event<> war_tower_changed{"war_tower_changed"};

struct WarTowerObserver {
    virtual void onGetInfo() {}                           // anything of the tower is new
    virtual void onGetSaodangFight(const RewardList&) {}  // a floor was swept

protected:
    ~WarTowerObserver() = default;
};

// The war tower. Each week a lord climbs it anew, alone or beside a friend, and sweeps the floors that he has passed.
// Who has passed one with the weakest line-up is remembered.
class WarTowerManager : public BaseModel<WarTowerObserver>, public Singleton<WarTowerManager>, private WarfareObserver {
public:
    static constexpr int kCoupon = 345;  // an item that pays a sweep
    static constexpr int kVipId = 53;    // the pack, in ShopConfig
    WarTowerManager();

    static int getOpenLevel();
    static int getTopLevel() { return static_cast<int>(DrumTowerConfig::rows().size()); }
    int getCurentLv() const { return m_info.cur_level(); }  // floors up to it are passed
    int getMaxLv() const { return m_info.max_level(); }     // the best of this week

    // Null where nobody has passed the floor.
    const msg::msgdrumpasspower* getMyMinPower(int floor) const;
    const msg::msgdrumpasspower* getOtherMinPower(int floor) const;
    const std::vector<msg::msgdrumrank>& getRankList() const { return m_rankList; }  // by place

    // --- today
    int getChallengeNum() const { return m_info.challenge_times(); }  // floors that were passed
    int getMaxChallengeNum() const { return getLimits().progress_max; }
    int getLeftTeamNum() const { return getLimits().assistant - m_info.team_times(); }
    int getSaoDangDayNum() const { return m_info.saodang_day_times(); }
    int getBuySaoDangCost(int count) const { return SweepBuyConfig::costOf(m_info.saodang_day_buy_times(), count); }

    // --- what can be taken
    bool isCanGetSaoDang() const { return m_isKnown && m_info.saodang_juan() == 0; }  // the free coupon
    std::vector<RewardBox> getRewardList() const;                                     // the boxes of the week
    int getSaoDangWeekNum() const { return m_info.saodang_week_times(); }             // which open them
    bool isHaveSaoDangReward() const;
    bool isHaveVipReward() const { return isVip() && m_info.vip_reward() == 0; }
    bool isHaveReward() const { return isCanGetSaoDang() || isHaveSaoDangReward() || isHaveVipReward(); }

    // --- the pack, which raises the limits and pays each day
    bool isVip() const;
    int getVipLeftDay() const;  // without one, how long it lasts
    static RewardList getVipReward();

    // --- the line-up, kept on this device
    static LineUp getLevelHeroList();
    static void setLevelHeroList(const LineUp& lineUp);

    // --- requests
    void onGetInfoRequest();
    void onGetSaoDangRewardRequest();
    void onGetBoxRewardRequest(int boxId);
    void onGetVipRewardRequest();
    enum class Challenge {
        kFloor = 1,
        kRecord = 2  // one that is passed, with a weaker line-up than anybody before
    };
    void onGetOneFigthRequest(Challenge type, int floor, const LineUp& lineUp);
    void onGetBuySaoDangTimeRequest(int count);
    static bool hasCoupons(int count);
    // Sweeps; where coupons are missing it asks whether to buy them.
    void checkSaoDangBuy(int count, int floor);

private:
    const PlayerKindConfig& getLimits() const;
    void notifyChange();
    void onChallengeReply(const msg::msgs14711& reply);
    void onSweepReply(const msg::msgs14712& reply);
    void onPassed(const msg::msgs14713& push);

    void onFightResult(const WarfareResult& result) override;
    void showResult(bool isWin, bool returns, bool isForRecord = false);

    bool m_isKnown = false;
    msg::msgs14705 m_info;
    std::vector<msg::msgdrumrank> m_rankList;
    std::vector<msg::msgdrumpasspower> m_records;  // everybody's
    RewardList m_rewards;                          // of the fight that is under way
    bool m_isForRecord = false;                    // it is for a floor won before, with heroes chosen for it alone
    StageFight m_fight;
};

inline WarTowerManager& warTower() { return WarTowerManager::instance(); }
