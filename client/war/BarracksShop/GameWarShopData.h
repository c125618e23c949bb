#pragma once

#include <cstdint>
#include <vector>

#include "Metadatas/TableRows.h"
#include "WarMap/WarMap.h"
#include "shared/legion/FamilyTypes.h"

struct LegionWarGoods;

// The state of the barracks shop in the legion war.
class GameWarShopData {
public:
    struct Slot {
        int solt = 0, num = 0;  // num: how many times the item in this slot was bought
    };
    struct ScoreReward {
        int id = 0;  // row of LegionWarShopJifenConfig
        bool isGet = false;
    };
    static constexpr int kMaxIntegral = 200;

    int getWarShopkey() const { return m_key; }  // 0 if the shop is closed
    void setWarShopkey(int key) { m_key = key; }
    int getWarShopId() const;  // number of the current set of goods and rewards (1 to 15); 1 if the shop is closed
    int getMaxSolt(FamilyWarShopType type) const;

    const std::vector<Slot>& getWarShopList(FamilyWarShopType type) const;
    // Sets the purchases. Slots that aren't in the list have none. Call setWarShopkey() first, because the key
    // determines the number of slots.
    void setWarShopList(FamilyWarShopType type, std::vector<Slot> bought);
    int getBuyNum(FamilyWarShopType type, int solt) const;
    // Returns the current item of a slot, or null if the slot is empty.
    Found<LegionWarGoods> getGoods(FamilyWarShopType type, int solt) const;
    int getLeftBuyTimes(FamilyWarShopType type, int solt) const;
    int getBuyPrice(FamilyWarShopType type, int solt) const;  // of the next purchase; if sold out, of the last one
    bool isPostAllowed(FamilyWarShopType type, int solt, FamilyTitle post) const;

    int getWarShareShopIntegral() const { return m_integral; }
    void setWarShareShopIntegral(int64_t integral);
    // When the open shop closes, or when the closed shop opens again. 0 if it doesn't open again in this war, or if the
    // server hasn't replied yet.
    int64_t getOverTime() const { return m_overTime; }
    void setOverTime(int64_t time) { m_overTime = time; }

    const std::vector<ScoreReward>& getRoleScoreReward() const { return m_scoreRewards; }
    void setRoleScoreReward(std::vector<ScoreReward> rewards) { m_scoreRewards = std::move(rewards); }
    bool isRewardReached(const ScoreReward& reward) const;
    bool hasReward() const;           // the player can claim a reward
    bool hasRewardCompleted() const;  // the player has claimed all rewards
    static std::vector<int> getRewardStageList();
    static int getScore(int integral);  // points for the next reward above `integral`, or for the last reward

private:
    int m_key = 0, m_integral = 0;
    int64_t m_overTime = 0;
    std::vector<Slot> m_personal, m_share;
    std::vector<ScoreReward> m_scoreRewards;
};
