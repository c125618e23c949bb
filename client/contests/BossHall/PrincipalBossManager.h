#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "BossHall/BossTables.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Rewards/RewardBox.h"
#include "proto/wroldboss.pb.h"

enum class BossKind {
    kAllBoss = 1,       // of the whole nation
    kExclusiveBoss = 2  // he may become one lord's for a while
};

// Each kind counts its bosses from 1.
struct BossKey {
    BossKind kind = BossKind::kAllBoss;
    int id = 0;  // 0: none
    bool operator==(const BossKey&) const = default;
};

struct PrincipalBossObserver {
    virtual void onGetSelfWholeBossInfo() {}
    virtual void onGetWholeBossListInfo() {}
    virtual void onBuyWholeBossInfo() {}
    virtual void onGetBossRankInfo() {}
    virtual void onBuyExBossFight() {}
    virtual void onReceiveWholeBossBox() {}

protected:
    ~PrincipalBossObserver() = default;
};

// The boss hall: who can be fought, what the lord has left of his tries, and his fights.
class PrincipalBossManager : public BaseModel<PrincipalBossObserver>, public Singleton<PrincipalBossManager> {
public:
    PrincipalBossManager();

    // --- bosses
    static std::vector<const BossRow*> getBosses(BossKind kind);
    static const BossRow* getBoss(const BossKey& boss);
    static RewardList getReward(const BossKey& boss);  // what a challenge pays
    static int getMissingLevel(const BossKey& boss);   // that opens him; 0: he is open
    // Null until the server has told of him.
    const msg::msgwnbossinfo* getWholeBoss(int id) const;
    const msg::msgexbossinfo* getExclusiveBoss(int id) const;
    int getLeftChallenges(int id) const;  // of all lords, until the nation's boss falls
    int64_t getReturnTime(int id) const;  // of a nation's boss who has fallen; 0: he stands
    int64_t getEscapeTime(int id) const;  // of an exclusive boss
    int64_t getOwnedUntil(int id) const;  // 0: he is nobody's
    // Why he can't be challenged now, as the player reads it; empty: he can.
    std::string getRefusal(const BossKey& boss) const;
    // By damage; null before the server has told it.
    using RankList = std::vector<msg::msgroledamagerankinfo>;
    const RankList* getRankList(int bossId) const;
    int getSelfRank(int bossId) const;                   // 0: none
    BossKey getLastState() const { return m_lastBoss; }  // who was challenged last

    // --- the lord
    int getChallengeTime() const { return m_self.challenge_times(); }  // tries at the nation's bosses
    int64_t getNextTryTime() const { return m_self.refresh_time() + BossHall::tryInterval(); }
    int getWholeBossChallegeTime() const { return m_self.all_times(); }              // tries that he has ever used
    int getExclusiveBossChallegeTime() const { return m_self.ex_boss_buy_times(); }  // crusade orders he has bought
    std::vector<RewardBox> getBoxList() const;                                       // in the table's order
    int getLestReceiveTimes() const;                                                 // tries that the next box needs

    // --- what the client asks by itself
    void onGetSelfBossInfoRequest();
    void onGetBossListRequest();
    void onGetBossRankRequest(int bossId);
    // Every second while somebody looks: asks once for each try that is due, and when a boss comes, goes or is free.
    void askForWhatHasEnded();
    // --- what the player does
    void onBuyFightTimeRequest();
    void onFightBossRequest(const BossKey& boss, const LineUp& lineUp);
    void onBuyChallegeOrderRequest(int itemId, int itemNum);
    void onReceiveBoxRequest(int id);

private:
    void onGetSelfBossInfoReply(const msg::msgs12407& reply);
    void onGetBossListReply(const msg::msgs12408& reply);
    void onBuyFightTimeReply(const msg::msgs12409& reply);
    void onFightBossReply(const msg::msgs12410& reply);
    void onGetBossRankReply(const msg::msgs12411& reply);
    void onFightExclusiveBossReply(const msg::msgs12412& reply);
    void onBuyChallegeOrderReply(const msg::msgs12413& reply);
    void onReceiveBoxReply(const msg::msgs12414& reply);
    int64_t getSelfDamage(int bossId) const;  // in all, as the ranking counts it
    void showResult(const StageFight::Result& result) const;
    int64_t getNextChange() const;  // the first end that is still to come

    msg::msgs12407 m_self;
    std::map<int, msg::msgwnbossinfo> m_wholeBosses;
    std::map<int, msg::msgexbossinfo> m_exclusiveBosses;
    std::map<int, RankList> m_ranks;
    BossKey m_lastBoss;
    int64_t m_damageBefore = 0;  // the fight for the nation
    int64_t m_askedTry = 0;      // the due time of the try that was asked for last
    int64_t m_nextChange = 0;    // 0: nothing to wait for
    StageFight m_fight;
};
