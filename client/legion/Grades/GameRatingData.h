#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Rewards/RewardBox.h"
#include "WarMap/GameMap.h"
#include "proto/Group1.names.h"

struct LegionRankScoreConfig;

enum class FamilyRatingRewardType {
    kType1 = 1,  // the season's, for the legion's grade
    kType2 = 2,  // the week's
    kType3 = 3   // the season's, for the member's own prestige
};

// Of the reward for a pledge that was kept.
enum class FamilyRatingWarlordRewardState {
    kType1 = 1,  // waits
    kType2 = 2,  // not earned
    kType3 = 3   // taken
};

// A legion's grade.
class GameRankScore {
public:
    void init(int grade) { m_grade = grade; }
    int getCurentId() const { return m_grade; }  // 0: it has none yet
    // Without a grade it is shown as the first one.
    int getId() const { return m_grade > 0 ? m_grade : 1; }
    const LegionRankScoreConfig& getConfig() const;
    bool isHighest() const;
    // The first grade takes no prestige.
    bool checkCanUp(int64_t prestige) const;

private:
    int m_grade = 0;
};

// How a legion stands among all: its grade, which its prestige of the season has earned, what is paid for it, and what
// it has pledged to do in a war.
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
    int64_t getEndTime() const { return m_seasonEnd; }  // 0: unknown

    // --- rewards
    void setRatingRewardInfor(const msg::msgrewardinfo& info);
    // Of the season, by the legion's grade or the member's prestige: the rows that pay something. A box needs the grade
    // or the prestige.
    std::vector<RewardBox> getSeasonOrPersonalRewards(FamilyRatingRewardType kind) const;
    struct WeekReward {
        RewardList rewards;  // empty while none is known
        bool isReady = false, isTaken = false;
    };
    WeekReward getWeekRewardInfo() const;
    struct RewardState {
        bool isReady = false;   // one can be claimed
        bool isUsedUp = false;  // all were
    };
    RewardState getRewardState(FamilyRatingRewardType kind) const;

    // --- the pledge
    void setCastInfo(const msg::msgs12150& info);
    int getCastId() const { return m_pledge; }  // a row of LegionAdvancedTaskConfig; 0: none is chosen
    void setCastId(int id) { m_pledge = id; }
    FamilyRatingWarlordRewardState getCastRewardState() const { return m_pledgeReward; }
    void setCastRewardState(int state);
    const std::vector<int>& getTaskIdList(GameMapType war) const;  // what can be chosen

private:
    struct RewardIds {
        std::vector<int> reached, taken;
    };
    const RewardIds& rewardIds(FamilyRatingRewardType kind) const;

    GameRankScore m_rank;
    int64_t m_prestige = 0, m_ownPrestige = 0, m_seasonEnd = 0;
    int m_season = 0, m_pledge = 0;
    std::map<FamilyRatingRewardType, RewardIds> m_rewards;
    FamilyRatingWarlordRewardState m_pledgeReward = FamilyRatingWarlordRewardState::kType2;
    std::vector<int> m_legionTasks, m_emperorTasks;
};
