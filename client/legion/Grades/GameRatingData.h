#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Rewards/RewardBox.h"
#include "proto/Group1.names.h"
#include "shared/war/GameMap.h"

struct LegionRankScoreConfig;

// The rewards of a legion. Each value has two names. Use the second ones.
enum class FamilyRatingRewardType {
    kType1 = 1,
    kType2 = 2,
    kType3 = 3,
    kSeason = kType1,   // for the legion's grade at the end of the season
    kWeekly = kType2,   // each week
    kPersonal = kType3  // for the member's own prestige at the end of the season
};

// State of the reward for a pledge. Each value has two names. Use the second ones.
enum class FamilyRatingWarlordRewardState {
    kType1 = 1,
    kType2 = 2,
    kType3 = 3,
    kReady = kType1,   // can be taken
    kLocked = kType2,  // not earned
    kTaken = kType3
};

// The grade of a legion, a row of LegionRankScoreConfig.
class GameRankScore {
public:
    void init(int grade) { m_grade = grade; }
    int getCurentId() const { return m_grade; }  // 0: the legion has no grade yet
    // Returns the grade to show. A legion without a grade is shown with the first one.
    int getId() const { return m_grade > 0 ? m_grade : 1; }
    const LegionRankScoreConfig& getConfig() const;
    bool isHighest() const;
    // True if the legion has enough prestige for the next grade. The first grade needs no prestige.
    bool checkCanUp(int64_t prestige) const;

private:
    int m_grade = 0;
};

// The grade of a legion, its prestige (军团威望) in this season, the weekly and the season's rewards, and the pledge
// for a war (投名状).
class GameRatingData {
public:
    void init(int grade) { m_rank.init(grade); }
    int getId() const { return m_rank.getCurentId(); }
    const GameRankScore& getRankScoreModel() const { return m_rank; }
    bool checkCanUp() const { return m_rank.checkCanUp(m_prestige); }

    void setScore(int64_t prestige) { m_prestige = prestige; }
    int64_t getScore() const { return m_prestige; }
    void setPersonScore(int64_t prestige) { m_ownPrestige = prestige; }
    int64_t getPersonScore() const { return m_ownPrestige; }
    void setSeason(int number, int64_t endTime);
    int getSeasonNum() const { return m_season; }
    int64_t getEndTime() const { return m_seasonEnd; }  // in server seconds; 0: unknown

    // --- rewards
    void setRatingRewardInfor(const msg::msgrewardinfo& info);
    // Returns the season's rewards for the legion's grade (kSeason) or for the member's prestige (kPersonal), without
    // rows that have no reward. RewardBox::times is the required prestige.
    std::vector<RewardBox> getSeasonOrPersonalRewards(FamilyRatingRewardType kind) const;
    struct WeekReward {
        RewardList rewards;  // empty if there is no reward
        bool isReady = false, isTaken = false;
    };
    WeekReward getWeekRewardInfo() const;
    struct RewardState {
        bool isReady = false;   // a reward can be taken
        bool isUsedUp = false;  // all rewards were taken
    };
    RewardState getRewardState(FamilyRatingRewardType kind) const;

    // --- the pledge for a war (投名状)
    void setCastInfo(const msg::msgs12150& info);
    int getCastId() const { return m_pledge; }  // id of a row in LegionAdvancedTaskConfig; 0: no pledge is chosen
    void setCastId(int id) { m_pledge = id; }
    FamilyRatingWarlordRewardState getCastRewardState() const { return m_pledgeReward; }
    void setCastRewardState(int state);
    const std::vector<int>& getTaskIdList(GameMapType war) const;  // ids of the pledges that the server offers

private:
    struct RewardIds {
        std::vector<int> reached, taken;
    };
    const RewardIds& rewardIds(FamilyRatingRewardType kind) const;

    GameRankScore m_rank;
    int64_t m_prestige = 0, m_ownPrestige = 0, m_seasonEnd = 0;
    int m_season = 0, m_pledge = 0;
    std::map<FamilyRatingRewardType, RewardIds> m_rewards;
    FamilyRatingWarlordRewardState m_pledgeReward = FamilyRatingWarlordRewardState::kLocked;
    std::vector<int> m_legionTasks, m_emperorTasks;
};
