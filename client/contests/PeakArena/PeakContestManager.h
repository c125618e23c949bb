#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "LineUp/LineUp.h"
#include "PeakArena/PeakContestUtil.h"
#include "proto/SuperCompete.names.h"

class Hero;
struct PlayerAttrChange;

// A slot of a shop in the peak arena, or of the tournament's shop.
struct ContestSlot {
    int trench = 0;     // number of the slot
    int config_id = 0;  // id of the goods; 0 for PeakContestShopType::Honor
    int buy_times = 0;  // purchases that count towards the limit of the goods
};

struct PeakContestObserver {
    virtual void setMyPeakContestData() {}  // all data of the peak arena may have changed
    virtual void setChallenge() {}          // the lords whom the player can challenge have changed
    virtual void updateTroopData(TroopType) {}
    virtual void updateChallengeNum() {}
    virtual void UpdateRankData(const std::vector<msg::msgsupercompete>& /*players*/) {}  // sorted by rank
    virtual void UpdateShopItem(const std::vector<ContestSlot>&, PeakContestShopType) {}
    // Refreshes of the daily shop that the player has used since 22:00.
    virtual void UpdateRefreshTimes(int /*used*/) {}
    virtual void updateFirstGroup() {}
    virtual void updateBoxData() {}         // the player has taken the reward for his own rank or for his legion's rank
    virtual void updateRewardEffect() {}    // sent together with updateBoxData, for the marks of unclaimed rewards
    virtual void updateBoxRewardState() {}  // the player has taken a box for challenges

protected:
    ~PeakContestObserver() = default;
};

// The peak arena (巅峰竞技): three line-ups of one lord fight against three of another.
class PeakContestManager : public BaseModel<PeakContestObserver>, public Singleton<PeakContestManager> {
public:
    static constexpr int kOpenLevel = 55, kTroops = 3;
    PeakContestManager();
    ~PeakContestManager();

    bool isOpen() const;
    // The latest data of the server. Only replies change it, so dialogs edit copies.
    const msg::msgs13200& getMyData() const { return *m_data; }
    int getMyRank() const;               // 0: no rank
    int getMyMaxRank() const;            // the best rank ever; 0: no rank yet
    int getChallengeTimes() const;       // remaining challenges
    int64_t getChallengeCD() const;      // remaining seconds of the pause after a challenge; 0: no pause
    std::string getFirstPlayer() const;  // the lord who was first at the end of yesterday; "" if unknown
    // Name of the leading legion; "" if there is none, or before it has arrived.
    const std::string& getFirstGroupName() const { return m_firstGroup; }
    bool isDefened() const;      // true if the defence has at least one hero
    bool hasRankReward() const;  // true if a reward for the player's rank or for his legion's rank is unclaimed
    TroopList getMyTroop(TroopType type) const;  // three line-ups; some can be empty

    // --- boxes for challenges
    using BoxType = PeakContestChallengeBoxRewardType;
    using BoxState = PeakContestChallengeBoxRewardState;
    BoxState getTaskState(int id, BoxType type) const;
    static int getMaxfrequency();  // number of challenges for the last box of a week
    bool hasRewardTool(BoxType type) const;
    bool hasFightBoxReward() const { return hasRewardTool(BoxType::kDay) || hasRewardTool(BoxType::kWeek); }

    // --- requests
    void reqMyPeakContest();
    void reqUpdateChallenge();
    void reqSaveTroopData(TroopType type, const TroopList& troopList);
    void reqBuyChallenge();
    void reqSeeRankData();
    void reqChallengeRole(int rank, int64_t roleId);
    void reqHonorShopData();
    void reqBuyHonorShop(int slot, int itemId);
    void reqPeakShopData();
    void reqBuyPeakShop(int slot, int goodsId);
    void reqUpdatePeakShopData();
    void reqReportData();
    void reqCleanChallengeCD();
    void reqFirstGroupData();
    void reqReceiveRoleReward();
    void reqReceiveGroupReward();
    void reqReceiveFightReward(BoxType type, int id);

private:
    void onMyDataReply(const msg::msgs13200& reply);
    void onUpdateChallengeReply(const msg::msgs13201& reply);
    void onSaveTroopReply(const msg::msgs13202& reply);
    void onBuyChallengeReply(const msg::msgs13203& reply);
    void onRankReply(const msg::msgs13204& reply);
    void onChallengeReply(const msg::msgs13205& reply);
    void onHonorShopReply(const msg::msgs13206& reply);
    void onBuyHonorShopReply(const msg::msgs13207& reply);
    void onPeakShopReply(const msg::msgs13208& reply);
    void onBuyPeakShopReply(const msg::msgs13209& reply);
    void onUpdatePeakShopReply(const msg::msgs13210& reply);
    void onReportReply(const msg::msgs13211& reply);
    void onCleanCDReply(const msg::msgs13212& reply);
    void onFirstGroupReply(const msg::msgs13213& reply);
    void onRoleRewardReply(const msg::msgs13214& reply);
    void onGroupRewardReply(const msg::msgs13215& reply);
    void onFightRewardReply(const msg::msgs13217& reply);
    void onLevelChanged(const PlayerAttrChange& change);
    void notifyRankReward();

    std::unique_ptr<msg::msgs13200> m_data;
    std::string m_firstGroup;
};

inline PeakContestManager& peakArena() { return PeakContestManager::instance(); }
