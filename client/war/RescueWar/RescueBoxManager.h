#pragma once

#include <map>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Rewards/RewardBox.h"
#include "proto/RescueMap.names.h"
#include "proto/legiontype.names.h"

// The rankings of the lords in the rescue war. The numbers are the same in messages.
enum class RescueBox {
    kForceKill = 4,  // killed soldiers
    kTroopKill = 5,  // defeated troops
    kCombKill = 6    // victories in a row
};

struct RescueRank {
    int rank = 0;  // from 1; 0 if the lord has no rank
    std::string name;
    int64_t value = 0;
    bool isMe = false;
};

struct RescueBoxObserver {
    virtual void onGetBoxReward() {}  // the boxes or the player's kills have changed
    virtual void onGetRankInfor() {}  // a ranking has changed

protected:
    ~RescueBoxObserver() = default;
};

// The player's kills in the rescue war, the boxes that he gets for them, and the rankings.
class RescueBoxManager : public BaseModel<RescueBoxObserver>, public Singleton<RescueBoxManager>, public BoxActivity {
public:
    RescueBoxManager();

    std::vector<RewardBox> getRewardList() const override { return m_boxes; }
    void onGetTurnBoxRequest(int boxId) override;

    int getBoxRewardScore() const { return m_score; }
    bool getIsCanReward() const { return m_progress.hasOpen; }
    // Kills for the next box, or for the last one if all are reached.
    int getMinBoxStarLv() const { return m_progress.nextGoal; }
    bool isAllTaken() const;
    const std::vector<RescueRank>& getRankInfor(RescueBox type) const;

private:
    void setMapInfo(const msg::legionmap& map);
    void setRankInfor(const msg::legionrankinfo& ranking);
    void onGetBoxRewardReply(const msg::msgs14027& reply);
    void refreshBoxes();

    std::vector<RewardBox> m_boxes;  // sorted by the necessary kills
    std::vector<int> m_taken;
    int m_score = 0;
    BoxProgress m_progress;
    std::map<RescueBox, std::vector<RescueRank>> m_rankings;
};
