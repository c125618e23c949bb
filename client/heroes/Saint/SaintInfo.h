#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "RewardItem.h"
#include "shared/heroes/AttributeMap.h"

class Hero;

inline constexpr int kSaintStrongGroupNum = 6;  // size of the group for the strongest power (最强战力)

// The state of a reward box for a saint level.
enum class SaintBoxState {
    kClose = 0,  // claimed
    kLock = 1,   // the saint level is too low
    kOpen = 2    // can be claimed
};

// The ways to raise the strongest power, in the order of the dialog's rows: level, stars, equipment, passive skills and
// troops.
enum class SaintPowerAction {
    kLevel = 1,
    kStar = 2,
    kStrenghtLev = 3,
    kSkill = 4,
    kSoilder = 5
};
inline constexpr SaintPowerAction kSaintPowerActions[] = {SaintPowerAction::kLevel, SaintPowerAction::kStar,
                                                          SaintPowerAction::kStrenghtLev, SaintPowerAction::kSkill,
                                                          SaintPowerAction::kSoilder};
const std::string& getSaintPowerActionName(SaintPowerAction action);

// The player's saint level (武圣). The fight power of his strongest heroes decides which level he can reach. The server
// stores the level and the claimed boxes.
class SaintInfo {
public:
    SaintInfo();

    struct Box {
        int id = 0, level = 0;
        SaintBoxState state = SaintBoxState::kLock;
        RewardList reward;
    };

    // Values that are absent don't change.
    void updateInfo(std::optional<int> level, const std::optional<std::set<int>>& claimed);
    void calcSaintFightPower(bool isGain);

    int getSaintLevel() const { return m_saintLev; }
    int64_t getSaintPower() const { return m_saintPower; }
    int64_t getStrongestPower() const { return m_saintStrongPower; }
    int getSaintHeroNum() const;  // number of heroes that count; depends on the lord's level
    struct Progress {
        int64_t done = 0, width = 0;  // both are 0 at the highest level
    };
    Progress getSaintProgress() const;
    int64_t getNextPower() const;  // saint power that the next level requires; 0 at the highest level
    int getLevelsAhead() const;    // number of levels that the player can gain right now
    bool canUpgradeSaintLev() const { return getLevelsAhead() > 0; }
    // Returns the attributes that a saint level gives to every hero.
    AttributeMap getSaintAttrAdditionList(int level) const;
    // Returns the strongest heroes, at most six, the strongest first. Deputies don't count.
    std::vector<const Hero*> getStrongestGroup() const;

    const std::vector<Box>& getReachRewardList() const { return m_boxes; }
    RewardList getRewardListById(int id) const;  // empty unless the box can be claimed
    // The next level that opens a box. Absent if no box is locked, and until the server has sent the saint level.
    std::optional<int> getTargetLevel() const { return m_saintTargetLev; }
    bool isFullSaintLevel() const { return !m_saintTargetLev; }
    bool hasSanitReward() const;
    bool hasSanitRewardOpen() const;

private:
    std::vector<const Hero*> strongest(size_t count) const;

    int m_saintLev = 0;
    int64_t m_saintPower = 0, m_saintStrongPower = 0;
    std::set<int> m_rewardedIdList;  // ids of the claimed boxes
    std::vector<Box> m_boxes;
    std::optional<int> m_saintTargetLev;
};
