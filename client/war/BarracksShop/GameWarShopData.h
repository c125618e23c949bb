#pragma once

#include <cstdint>
#include <vector>

#include "Legion/FamilyTypes.h"
#include "WarMap/WarMap.h"

struct LegionWarGoods;

// The barracks shop of a legion war, as the server last told it.
class GameWarShopData {
public:
    struct Slot {
        int solt = 0, num = 0;  // times bought
    };
    struct ScoreReward {
        int id = 0;  // of LegionWarShopJifenConfig
        bool isGet = false;
    };
    static constexpr int kMaxIntegral = 200;

    int getWarShopkey() const { return m_key; }  // 0: closed
    void setWarShopkey(int key) { m_key = key; }
    int getWarShopId() const;  // whose goods and rewards there are now, 1 to 15
    int getMaxSolt(FamilyWarShopType type) const;

    const std::vector<Slot>& getWarShopList(FamilyWarShopType type) const;
    // Slots that it doesn't name haven't been bought from. After the key, which tells how many there are.
    void setWarShopList(FamilyWarShopType type, std::vector<Slot> bought);
    int getBuyNum(FamilyWarShopType type, int solt) const;
    // What a slot sells now; null for one without goods.
    const LegionWarGoods* getGoods(FamilyWarShopType type, int solt) const;
    int getLeftBuyTimes(FamilyWarShopType type, int solt) const;
    int getBuyPrice(FamilyWarShopType type, int solt) const;  // of the next purchase; sold out, of the last one
    bool isPostAllowed(FamilyWarShopType type, int solt, FamilyTitle post) const;

    int getWarShareShopIntegral() const { return m_integral; }
    void setWarShareShopIntegral(int64_t integral);
    // When the shop closes, or opens again; 0: never again in this war.
    int64_t getOverTime() const { return m_overTime; }
    void setOverTime(int64_t time) { m_overTime = time; }

    const std::vector<ScoreReward>& getRoleScoreReward() const { return m_scoreRewards; }
    void setRoleScoreReward(std::vector<ScoreReward> rewards) { m_scoreRewards = std::move(rewards); }
    bool isRewardReached(const ScoreReward& reward) const;
    bool hasReward() const;           // one can be claimed
    bool hasRewardCompleted() const;  // all are
    static std::vector<int> getRewardStageList();
    static int getScore(int integral);  // the next stage above it, at the end the last one

private:
    int m_key = 0, m_integral = 0;
    int64_t m_overTime = 0;
    std::vector<Slot> m_personal, m_share;
    std::vector<ScoreReward> m_scoreRewards;
};
