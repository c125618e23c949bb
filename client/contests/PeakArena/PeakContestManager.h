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

// A place of a contest's shop, as the server has told it.
struct ContestSlot {
    int trench = 0;     // its number
    int config_id = 0;  // of the goods
    int buy_times = 0;  // so far
};

struct PeakContestObserver {
    virtual void setMyPeakContestData() {}  // anything of it may be new
    virtual void setChallenge() {}          // whom the player may challenge
    virtual void updateTroopData(TroopType) {}
    virtual void updateChallengeNum() {}
    virtual void UpdateRankData(const std::vector<msg::msgsupercompete>& /*players*/) {}  // by place
    virtual void UpdateShopItem(const std::vector<ContestSlot>&, PeakContestShopType) {}
    virtual void UpdateRefreshTimes(int /*used*/) {}  // of the day's shop, today
    virtual void updateFirstGroup() {}
    virtual void updateBoxData() {}         // a reward for a place was taken
    virtual void updateRewardEffect() {}    // the same, for whoever shows that one waits
    virtual void updateBoxRewardState() {}  // a box for challenges was taken

protected:
    ~PeakContestObserver() = default;
};

// The peak arena: three line-ups against three.
class PeakContestManager : public BaseModel<PeakContestObserver>, public Singleton<PeakContestManager> {
public:
    static constexpr int kOpenLevel = 55, kTroops = 3;
    PeakContestManager();
    ~PeakContestManager();

    bool isOpen() const;
    // What the server has told last. Dialogs that change something work on copies: only replies change this.
    const msg::msgs13200& getMyData() const { return *m_data; }
    int getMyRank() const;               // 0: none yet
    int getMyMaxRank() const;            // the best place that the player ever had; 0: none yet
    int getChallengeTimes() const;       // left
    int64_t getChallengeCD() const;      // seconds until the next one; 0: he may fight
    std::string getFirstPlayer() const;  // of yesterday; "" if there was none
    const std::string& getFirstGroupName() const { return m_firstGroup; }  // the leading legion; "" until it is known
    bool isDefened() const;                                                // somebody stands in the defence
    bool hasRankReward() const;                                            // for his place or his legion's
    TroopList getMyTroop(TroopType type) const;                            // three, empty ones too

    // --- boxes for challenges
    using BoxType = PeakContestChallengeBoxRewardType;
    using BoxState = PeakContestChallengeBoxRewardState;
    BoxState getTaskState(int id, BoxType type) const;
    static int getMaxfrequency();  // challenges that open the week's last box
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
