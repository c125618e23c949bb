#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareManager.h"
#include "Fight/StageFight.h"
#include "RiverTower/GameTowerData.h"
#include "proto/Tower.names.h"

// Sent when the state of the daily reward may have changed.
inline constexpr Event<> river_tower_changed{"river_tower_changed"};

struct TowerObserver {
    virtual void onGetTowerInfo() {}  // floors, boxes or the daily reward have changed
    virtual void onGetDayReward() {}
    virtual void onGetMasterInfo() {}  // seats or logs have changed
    virtual void onGetRefreshCoolingTime() {}

protected:
    ~TowerObserver() = default;
};

// The river tower (镇河塔). The player wins its floors one after another, alone or in a room with another lord. He can
// also fight for the seats of its masters (塔主).
class TowerManager : public BaseModel<TowerObserver>, public WarfareObserver, public Singleton<TowerManager> {
public:
    TowerManager();

    static int getOpenLevel();  // lord level at which the tower opens
    const GameTowerData& getTowerData() const { return m_data; }
    bool isHaveYesterdayReward() const { return m_data.isCanReward(); }
    // Shows this floor, and no daily reward, until the server sends the state of the tower.
    void showLevel(int floor);

    // The player's line-up for the floors. It is stored on this device.
    LineUp getLevelHeroList() const;
    void setLevelHeroList(const LineUp& lineUp);

    // --- requests
    void onGetTowerInfoRequest();
    void onGetLevelChallengeRequest(const LineUp& lineUp);
    void onGetLevelRewardRequest();  // takes the box of the current floor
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
    RewardList m_rewards;  // rewards of the last fight for a floor; shown after the replay
    int m_contested = 0;   // the seat for which the player fought last
    StageFight m_floorFight, m_seatFight;
};
