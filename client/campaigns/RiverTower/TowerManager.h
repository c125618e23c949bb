#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareManager.h"
#include "Fight/StageFight.h"
#include "RiverTower/GameTowerData.h"
#include "proto/Tower.names.h"

// The day's reward has come or was taken.
inline constexpr Event<> river_tower_changed{"river_tower_changed"};

struct TowerObserver {
    virtual void onGetTowerInfo() {}  // floors, boxes
    virtual void onGetDayReward() {}
    virtual void onGetMasterInfo() {}  // seats, logs
    virtual void onGetRefreshCoolingTime() {}

protected:
    ~TowerObserver() = default;
};

// The river tower: a lord climbs it floor by floor, alone or in a room with another, and takes the seats of its
// masters.
class TowerManager : public BaseModel<TowerObserver>, public WarfareObserver, public Singleton<TowerManager> {
public:
    TowerManager();

    static int getOpenLevel();  // level of a lord who may enter the tower
    const GameTowerData& getTowerData() const { return m_data; }
    bool isHaveYesterdayReward() const { return m_data.isCanReward(); }
    // Shows this floor, whatever the server has said.
    void showLevel(int floor);

    // With whom he climbs. The device remembers it.
    LineUp getLevelHeroList() const;
    void setLevelHeroList(const LineUp& lineUp);

    // --- requests
    void onGetTowerInfoRequest();
    void onGetLevelChallengeRequest(const LineUp& lineUp);
    void onGetLevelRewardRequest();  // the box that waits
    void onGetDayRewardRequest(SingleTowerDayRewardState kind);
    void onGetMasterInfoRequest();
    void onChallengeHeroRequest(int seat, const LineUp& lineUp);
    void onProtectHeroListRequest(int seat, const LineUp& lineUp);
    void onGetRefreshCoolingTimeRequest();

    void onFightResult(const WarfareResult& result) override;
    void showFloorResult(bool isWin, bool isOwner);

private:
    void onGetTowerInfoReply(const msg::msgs13900& reply);
    void onGetLevelChallengeReply(const msg::msgs13901& reply);
    void onGetDayRewardReply(const msg::msgs13902& reply);
    void onGetPassLevelRewardReply(const msg::msgs13903& push);
    void onGetLevelRewardReply(const msg::msgs13904& reply);
    void onGetMasterInfoReply(const msg::msgs13800& reply);
    void onChallengeHeroReply(const msg::msgs13801& reply);
    void onProtectHeroListReply(const msg::msgs13802& reply);
    void askForToday();

    GameTowerData m_data;
    RewardList m_rewards;  // of the floor that was just won; they are shown when the replay ends
    int m_contested = 0;   // the seat of the last fight
    StageFight m_floorFight, m_seatFight;
};
