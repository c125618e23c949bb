#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Rewards/RewardBox.h"
#include "proto/wroldboss.pb.h"
#include "shared/contests/BossTables.h"

enum class BossKind {
    kAllBoss = 1,       // fought by all lords of the server (全民首领)
    kExclusiveBoss = 2  // can be occupied by one lord for some time (专属首领)
};

// Identifies a boss. The ids of each kind start with 1.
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

// The boss hall (首领): the bosses, the player's remaining attempts and his fights.
class PrincipalBossManager : public BaseModel<PrincipalBossObserver>, public Singleton<PrincipalBossManager> {
public:
    PrincipalBossManager();

    // --- bosses
    static std::vector<const BossRow*> getBosses(BossKind kind);
    static Found<BossRow> getBoss(const BossKey& boss);
    // Reward for a challenge of a national boss, or for defeating or owning an exclusive boss.
    static RewardList getReward(const BossKey& boss);
    static int getMissingLevel(const BossKey& boss);  // the required level, see BossRow; 0: it is reached
    // Return null before the server has sent the boss.
    const msg::msgwnbossinfo* getWholeBoss(int id) const;
    const msg::msgexbossinfo* getExclusiveBoss(int id) const;
    int getLeftChallenges(int id) const;  // how many more challenges by all lords together it takes until the boss dies
    int64_t getReturnTime(int id) const;  // when a dead national boss returns; 0: he is alive
    int64_t getEscapeTime(int id) const;  // when the exclusive boss escapes; 0: he isn't there
    int64_t getOwnedUntil(int id) const;  // until when the current owner occupies the boss; 0: no owner
    // Returns the text that says why the player can't challenge the boss now, or "" if he can.
    std::string getRefusal(const BossKey& boss) const;
    // Lords sorted by their damage to a boss. getRankList() returns null before the server has sent the ranking.
    using RankList = std::vector<msg::msgroledamagerankinfo>;
    const RankList* getRankList(int bossId) const;
    int getSelfRank(int bossId) const;                   // 0: not in the ranking
    BossKey getLastState() const { return m_lastBoss; }  // the boss whom the player challenged last

    // --- the lord
    int getChallengeTime() const { return m_self.challenge_times(); }  // remaining attempts at national bosses
    int64_t getNextTryTime() const { return m_self.refresh_time() + BossHall::tryInterval(); }
    // Number of attempts at national bosses that the player has ever made.
    int getWholeBossChallegeTime() const { return m_self.all_times(); }
    // Number of crusade orders that the player has bought today.
    int getExclusiveBossChallegeTime() const { return m_self.ex_boss_buy_times(); }
    std::vector<RewardBox> getBoxList() const;  // in the order of the table
    // Returns the number of attempts for the first box that the player hasn't taken yet. If he has taken all boxes,
    // returns the number for the last one.
    int getLestReceiveTimes() const;

    // --- requests that the client sends by itself
    void onGetSelfBossInfoRequest();
    void onGetBossListRequest();
    void onGetBossRankRequest(int bossId);
    // Called every second while the boss hall is open. Requests the player's state when he should have got another
    // attempt, and the list of bosses when one of them returns, escapes or loses his owner.
    void askForWhatHasEnded();
    // --- requests of the player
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
    int64_t getSelfDamage(int bossId) const;  // total damage, as in the ranking
    void showResult(const StageFight::Result& result) const;
    int64_t getNextChange() const;  // the next time at which a boss changes

    msg::msgs12407 m_self;
    std::map<int, msg::msgwnbossinfo> m_wholeBosses;
    std::map<int, msg::msgexbossinfo> m_exclusiveBosses;
    std::map<int, RankList> m_ranks;
    BossKey m_lastBoss;
    int64_t m_damageBefore = 0;  // the player's damage in the ranking before the current fight
    int64_t m_askedTry = 0;      // due time of the attempt for which the client last requested the player's state
    int64_t m_nextChange = 0;    // server time at which the list of bosses changes next; 0: no change expected
    StageFight m_fight;
};
