#pragma once

#include <map>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareManager.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Rewards/RewardBox.h"
#include "proto/Drum.pb.h"
#include "shared/campaigns/WarTowerTables.h"

inline constexpr Event<> war_tower_changed{"war_tower_changed"};

struct WarTowerObserver {
    virtual void onGetInfo() {}                           // some data of the war tower has changed
    virtual void onGetSaodangFight(const RewardList&) {}  // a floor was swept

protected:
    ~WarTowerObserver() = default;
};

// The war tower (战役塔). Each week a lord climbs it again from the first floor, alone or in a room with another lord,
// and sweeps the floors that he has passed. A lord who fights alone can also set a record: the victory with the lowest
// fight power on a floor.
class WarTowerManager : public BaseModel<WarTowerObserver>, public Singleton<WarTowerManager>, private WarfareObserver {
public:
    static constexpr int kCoupon = 345;  // row of ItemConfig: the coupon (扫荡券) for a sweep
    static constexpr int kVipId = 53;    // row of ShopConfig: the pack 冲塔特权
    WarTowerManager();

    static int getOpenLevel();
    static int getTopLevel() { return static_cast<int>(DrumTowerConfig::rows().size()); }
    int getCurentLv() const { return m_info.cur_level(); }  // the highest floor that the player has passed this week
    // The player's best floor of this week. The development server always sends the same number as for getCurentLv().
    int getMaxLv() const { return m_info.max_level(); }

    // Returns null if there is no record for the floor.
    const msg::msgdrumpasspower* getMyMinPower(int floor) const;
    const msg::msgdrumpasspower* getOtherMinPower(int floor) const;
    const std::vector<msg::msgdrumrank>& getRankList() const { return m_rankList; }  // sorted by place

    // --- today
    int getChallengeNum() const { return m_info.challenge_times(); }  // floors passed today
    int getMaxChallengeNum() const { return getLimits().progress_max; }
    int getLeftTeamNum() const { return getLimits().assistant - m_info.team_times(); }
    int getSaoDangDayNum() const { return m_info.saodang_day_times(); }
    int getBuySaoDangCost(int count) const { return SweepBuyConfig::costOf(m_info.saodang_day_buy_times(), count); }

    // --- what can be taken
    bool isCanGetSaoDang() const { return m_isKnown && m_info.saodang_juan() == 0; }  // the free coupons of the day
    std::vector<RewardBox> getRewardList() const;                          // the boxes for the sweeps of this week
    int getSaoDangWeekNum() const { return m_info.saodang_week_times(); }  // number of sweeps this week
    bool isHaveSaoDangReward() const;
    bool isHaveVipReward() const { return isVip() && m_info.vip_reward() == 0; }
    bool isHaveReward() const { return isCanGetSaoDang() || isHaveSaoDangReward() || isHaveVipReward(); }

    // --- the pack (冲塔特权), which raises the limits and brings a reward each day
    bool isVip() const;
    int getVipLeftDay() const;  // without the pack: the days that a new pack lasts
    static RewardList getVipReward();

    // --- the line-up, stored on this device
    static LineUp getLevelHeroList();
    static void setLevelHeroList(const LineUp& lineUp);

    // --- requests
    void onGetInfoRequest();
    void onGetSaoDangRewardRequest();
    void onGetBoxRewardRequest(int boxId);
    void onGetVipRewardRequest();
    enum class Challenge {
        kFloor = 1,
        kRecord = 2  // a floor that the player has passed, to beat the record for the lowest fight power
    };
    void onGetOneFigthRequest(Challenge type, int floor, const LineUp& lineUp);
    void onGetBuySaoDangTimeRequest(int count);
    static bool hasCoupons(int count);
    // Sweeps a floor `count` times. If the player has too few coupons, he can pay for all these sweeps with diamonds.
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
    std::vector<msg::msgdrumpasspower> m_records;  // the record of each floor, among all lords
    RewardList m_rewards;                          // of the last victory; shown after the replay
    bool m_isForRecord = false;                    // the last fight was a Challenge::kRecord
    StageFight m_fight;
};

inline WarTowerManager& warTower() { return WarTowerManager::instance(); }
