#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Hero/AttributeMap.h"
#include "RewardItem.h"

class Hero;

inline constexpr int kSaintStrongGroupNum = 6;  // heroes of the strongest group

// Of reward boxes, here and elsewhere.
enum class SaintBoxState {
    kClose = 0,  // claimed
    kLock = 1,
    kOpen = 2
};

// Ways to more power, as the strongest-power screens show them.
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

// The player's saint level, which rests on the power of the strongest heroes. The server holds the level and the boxes;
// the two powers are summed up here.
class SaintInfo {
public:
    SaintInfo();

    struct Box {
        int id = 0, level = 0;
        SaintBoxState state = SaintBoxState::kLock;
        RewardList reward;
    };

    // What a reply doesn't speak of stays.
    void updateInfo(std::optional<int> level, const std::optional<std::set<int>>& claimed);
    void calcSaintFightPower(bool isGain);

    int getSaintLevel() const { return m_saintLev; }
    int64_t getSaintPower() const { return m_saintPower; }
    int64_t getStrongestPower() const { return m_saintStrongPower; }
    int getSaintHeroNum() const;  // how many heroes count at the lord's level
    struct Progress {
        int64_t done = 0, width = 0;  // 0 of 0 at the highest level
    };
    Progress getSaintProgress() const;
    int64_t getNextPower() const;  // that the next level takes; 0 at the highest
    int getLevelsAhead() const;    // which the heroes are strong enough for, and the player can take
    bool canUpgradeSaintLev() const { return getLevelsAhead() > 0; }
    // What a level gives to every hero.
    AttributeMap getSaintAttrAdditionList(int level) const;
    // The strongest heroes that are in play, in the order in which they are shown.
    std::vector<const Hero*> getStrongestGroup() const;

    const std::vector<Box>& getReachRewardList() const { return m_boxes; }
    RewardList getRewardListById(int id) const;  // of an open box; else empty
    // The next that opens a box; none before the server has told the level.
    std::optional<int> getTargetLevel() const { return m_saintTargetLev; }
    bool isFullSaintLevel() const { return !m_saintTargetLev; }
    bool hasSanitReward() const;
    bool hasSanitRewardOpen() const;

private:
    std::vector<const Hero*> strongest(size_t count) const;

    int m_saintLev = 0;
    int64_t m_saintPower = 0, m_saintStrongPower = 0;
    std::set<int> m_rewardedIdList;  // boxes that were claimed
    std::vector<Box> m_boxes;
    std::optional<int> m_saintTargetLev;
};
